/*
 * Writes source files for a test, builds them into bundles and reads the results back. Call
 * `Write` first, then `Build`, since `Open` and `ReadSheets` read from the output folder.
 */
#include "testing/test_content.h"

#include "content_builder.h"
#include "platform/system/files.h"

namespace Vantor {

void TestContent::Write(const std::string& path, std::string_view text) {
  const std::string full_path = GetSource() + "/" + path;
  Pellix::Files::CreateFolder(full_path.substr(0, full_path.rfind('/')));
  Pellix::Files::WriteAll(full_path, Pellix::AsBytes(text));
}

std::vector<std::string> TestContent::Build() const {
  Problems problems;
  BuildContent(GetSource(), GetOutput(), problems, /*is_whole=*/false);
  std::vector<std::string> texts = problems.GetTexts();
  const std::string root = GetSource() + "/";
  for (std::string& text : texts) {
    // Removes each mention of the source folder, so that "<root>a.csv" becomes "a.csv" and tests
    // can compare texts wherever the folder lies.
    for (size_t at = text.find(root); at != text.npos; at = text.find(root)) {
      text.erase(at, root.size());
    }
  }
  return texts;
}

Pellix::Ref<Pellix::Bundle> TestContent::Open(const std::string& path) const {
  return Pellix::Bundle::OpenBytes(Pellix::Files::ReadAll(GetOutput() + "/" + path), path);
}

Pellix::Bytes TestContent::ReadSheets(const std::string& path) const {
  // For "x/y" this gives "y.bytes". Without a slash, `npos + 1` wraps to 0 and keeps the whole
  // path.
  const std::string name = path.substr(path.rfind('/') + 1) + ".bytes";
  const auto asset = Open("content/" + path + ".assetbundle")->ReadNow(name);
  return Pellix::ToBytes(Pellix::As<Pellix::TextAsset>(asset)->GetText());
}

}  // namespace Vantor
