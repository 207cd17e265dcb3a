/*
 * Sorts generated files and finished bundles into what ships with the program and what the content
 * server offers. Shipped files are written at once; the others pass through a packer, which writes
 * them and notes their checksum, version and size in a manifest. Embedded files are written a
 * second time beside the program and noted in a second manifest. The manifests must come last,
 * because the content's overall version is derived from the notes on all served files.
 */
#include "content_packer.h"

#include <algorithm>
#include <filesystem>

#include "assets/content_loading_utils.h"
#include "assets/file_manifest.h"
#include "assets/manifest_writer.h"
#include "content/configs/constants.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "platform/text/text.h"

namespace Vantor {

namespace {

using Pellix::Bytes;
using Pellix::Files;

void WriteIfChanged(const std::string& path, const Bytes& content) {
  // Compares whole contents, so a repeated build leaves equal files and their timestamps
  // untouched.
  if (Files::Exists(path) && Files::ReadAll(path) == content) return;
  Files::CreateFolder(std::filesystem::path(path).parent_path().string());
  Files::WriteAll(path, content);
}

/// Derives a file's version from its content. A counter would restart with each fresh build, and
/// the program would mistake old cached files for new ones.
int32_t GetVersion(uint32_t crc) { return std::max(static_cast<int32_t>(crc >> 1), 1); }

class Packer {
 public:
  explicit Packer(const std::string& output) : output_(output), folder_(output + "/content/") {}

  void Add(const SheetFile& file) {
    Pellix::BundleWriter bundle;
    bundle.Add(file.Name + ".bytes", file.Content);
    AddBundle(ContentLoadingUtils::GetDataFile(file.Kind, file.Name).BundlePath, bundle.Write(),
              file.IsEmbedded);
  }

  void AddBundle(const std::string& asset_path, const Bytes& content, bool is_embedded = false) {
    // The program asks for files in lower case.
    const std::string path = Pellix::Text::ToLower(asset_path);
    // The checksum covers the finished bundle, not the file packed inside it.
    const uint32_t crc = Pellix::Crypto::Crc32(content);
    // Halving keeps the version positive as a signed number: a checksum of 4294967295 gives
    // 2147483647, while 0 and 1 both give 1.
    const Pellix::ManifestWriter::File file = {
        .Crc = crc, .Version = GetVersion(crc), .Size = static_cast<uint32_t>(content.size())};
    WriteIfChanged(folder_ + path, content);
    served_.Add(path, file);
    if (!is_embedded) return;
    // Drops the folders but keeps the slash, so "ui/a.bytes" becomes "/a.bytes" below the output
    // folder. A path without a slash would make substr throw.
    WriteIfChanged(output_ + path.substr(path.rfind('/')), content);
    embedded_.Add(path, file);
  }

  void WriteManifests() {
    WriteIfChanged(output_ + "/resources/" + Constants::EMBEDDED_ASSETS_MANIFEST,
                   embedded_.WriteJson());
    constexpr const char* kVersionPath = Pellix::IFileManifest::VERSION_PATH;
    // The version is taken before its own file is noted, since that note contains the version and
    // would change the checksum it comes from.
    const int32_t version = GetVersion(Pellix::Crypto::Crc32(served_.WriteJson()));
    const Bytes text = Pellix::ToBytes(std::to_string(version));
    served_.Add(kVersionPath, {.Crc = Pellix::Crypto::Crc32(text),
                               .Version = version,
                               .Size = static_cast<uint32_t>(text.size())});
    WriteIfChanged(folder_ + Constants::CONTENT_MANIFEST, served_.WriteJson());
    WriteIfChanged(folder_ + Constants::PLATFORM_CONTENT_MANIFEST, served_.WriteBinary());
    WriteIfChanged(folder_ + kVersionPath, text);
  }

 private:
  std::string output_;
  std::string folder_;
  Pellix::ManifestWriter served_;
  Pellix::ManifestWriter embedded_;
};

}  // namespace

void PackContent(const std::vector<SheetFile>& files, const std::vector<BuiltBundle>& bundles,
                 const std::string& output) {
  Packer packer(output);
  for (const SheetFile& file : files) {
    if (file.Kind == "embedded_strings") {
      WriteIfChanged(output + "/resources/strings/" + file.Name, file.Content);
    } else if (file.Kind == SheetFile::RESOURCE) {
      WriteIfChanged(output + "/resources/" + file.Name, file.Content);
    } else {
      packer.Add(file);
    }
  }
  for (const BuiltBundle& bundle : bundles) {
    if (bundle.IsShipped) {
      // Shipped bundles get no entry in either manifest.
      WriteIfChanged(output + "/" + Pellix::Text::ToLower(bundle.Path), bundle.Content);
    } else {
      packer.AddBundle(bundle.Path, bundle.Content);
    }
  }
  packer.WriteManifests();
}

}  // namespace Vantor
