#include "content_packer.h"

#include <algorithm>
#include <filesystem>

#include "assets/content_loading_utils.h"
#include "assets/file_manifest.h"
#include "platform/bundle_writer.h"
#include "platform/crypto.h"
#include "platform/files.h"
#include "platform/format.h"
#include "platform/numbers.h"
#include "platform/text.h"

namespace Vantor {

namespace {

using Pellix::Bytes;
using Pellix::FileManifest;
using Pellix::Files;
using Pellix::Format;

/// False when the file was the same already.
bool WriteIfChanged(const std::string& path, const Bytes& content) {
  if (Files::Exists(path) && Files::ReadAll(path) == content) return false;
  Files::CreateFolder(std::filesystem::path(path).parent_path().string());
  Files::WriteAll(path, content);
  return true;
}

class Packer {
 public:
  explicit Packer(const std::string& folder) : folder_(folder) {
    const std::string manifest = folder_ + "manifest.json";
    if (Files::Exists(manifest)) last_ = FileManifest::Parse(Files::ReadAll(manifest));
  }

  void Add(const SheetFile& file) {
    Pellix::BundleWriter bundle;
    bundle.Add(file.Name + ".bytes", file.Content);
    AddBundle(ContentLoadingUtils::GetDataFile(file.Kind, file.Name).BundlePath, bundle.Write());
  }

  void AddBundle(const std::string& asset_path, const Bytes& content) {
    // The program asks for files in lower case.
    const std::string path = Pellix::Text::ToLower(asset_path);
    const std::string crc = Format("{0:X8}", Pellix::Crypto::Crc32(content));
    const FileManifest::File* last = last_ ? last_->Find(path) : nullptr;
    const int version = !last ? 1 : last->Crc == crc ? last->Version : last->Version + 1;
    WriteIfChanged(folder_ + path, content);
    entries_.push_back(Format("\"{0}\":{{\"crc\":\"{1}\",\"version\":{2},\"size\":{3}}}", path, crc,
                              version, content.size()));
  }

  void WriteManifest() {
    std::ranges::sort(entries_);
    std::string manifest;
    for (const std::string& entry : entries_) manifest += (manifest.empty() ? "" : ",") + entry;
    manifest = "{\"paths\":{" + manifest + "}}\n";
    if (!WriteIfChanged(folder_ + "manifest.json", Pellix::ToBytes(manifest))) return;
    int32_t version = 0;
    const std::string path = folder_ + "version";
    if (Files::Exists(path)) {
      Pellix::Numbers::ParseInt32(Pellix::AsText(Files::ReadAll(path)), version);
    }
    Files::WriteAll(path, Pellix::AsBytes(std::to_string(version + 1)));
  }

 private:
  std::string folder_;
  std::unique_ptr<FileManifest> last_;
  std::vector<std::string> entries_;
};

}  // namespace

void PackContent(const std::vector<SheetFile>& files, const std::vector<BundleFile>& bundles,
                 const std::string& output) {
  Packer packer(output + "/content/");
  for (const SheetFile& file : files) {
    if (file.Kind == "embedded_strings") {
      WriteIfChanged(output + "/resources/strings/" + file.Name, file.Content);
    } else {
      packer.Add(file);
    }
  }
  for (const BundleFile& bundle : bundles) {
    if (bundle.IsShipped) {
      WriteIfChanged(output + "/" + bundle.Path, bundle.Content);
    } else {
      packer.AddBundle(bundle.Path, bundle.Content);
    }
  }
  packer.WriteManifest();
}

}  // namespace Vantor
