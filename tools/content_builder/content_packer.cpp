#include "content_packer.h"

#include <filesystem>
#include <set>

#include "assets/content_loading_utils.h"
#include "assets/file_manifest.h"
#include "content/configs/constants.h"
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

/// The manifest of a folder of bundles.
class ManifestWriter {
 public:
  void Add(const std::string& path, const std::string& crc, int32_t version, size_t size) {
    entries_.insert(Format("\"{0}\":{{\"crc\":\"{1}\",\"version\":{2},\"size\":{3}}}", path, crc,
                           version, size));
  }
  Bytes Write() const {
    std::string text;
    for (const std::string& entry : entries_) text += (text.empty() ? "" : ",") + entry;
    return Pellix::ToBytes("{\"paths\":{" + text + "}}\n");
  }

 private:
  std::set<std::string> entries_;
};

class Packer {
 public:
  explicit Packer(const std::string& output) : output_(output), folder_(output + "/content/") {
    const std::string manifest = folder_ + "manifest.json";
    if (Files::Exists(manifest)) last_ = FileManifest::Parse(Files::ReadAll(manifest));
  }

  void Add(const SheetFile& file) {
    Pellix::BundleWriter bundle;
    bundle.Add(file.Name + ".bytes", file.Content);
    AddBundle(ContentLoadingUtils::GetDataFile(file.Kind, file.Name).BundlePath, bundle.Write(),
              file.IsEmbedded);
  }

  void AddBundle(const std::string& asset_path, const Bytes& content, bool is_embedded = false) {
    // The program asks for files in lower case.
    const std::string path = Pellix::Text::ToLower(asset_path);
    const std::string crc = Format("{0:X8}", Pellix::Crypto::Crc32(content));
    const FileManifest::File* last = last_ ? last_->Find(path) : nullptr;
    const int32_t version = !last ? 1 : last->Crc == crc ? last->Version : last->Version + 1;
    WriteIfChanged(folder_ + path, content);
    served_.Add(path, crc, version, content.size());
    if (!is_embedded) return;
    WriteIfChanged(output_ + path.substr(path.rfind('/')), content);
    embedded_.Add(path, crc, version, content.size());
  }

  void WriteManifests() {
    WriteIfChanged(output_ + "/resources/" + Constants::EMBEDDED_ASSETS_MANIFEST,
                   embedded_.Write());
    if (!WriteIfChanged(folder_ + "manifest.json", served_.Write())) return;
    int32_t version = 0;
    const std::string path = folder_ + "version";
    if (Files::Exists(path)) {
      Pellix::Numbers::ParseInt32(Pellix::AsText(Files::ReadAll(path)), version);
    }
    Files::WriteAll(path, Pellix::AsBytes(std::to_string(version + 1)));
  }

 private:
  std::string output_;
  std::string folder_;
  std::unique_ptr<FileManifest> last_;
  ManifestWriter served_;
  ManifestWriter embedded_;
};

}  // namespace

void PackContent(const std::vector<SheetFile>& files, const std::vector<BundleFile>& bundles,
                 const std::string& output) {
  Packer packer(output);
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
  packer.WriteManifests();
}

}  // namespace Vantor
