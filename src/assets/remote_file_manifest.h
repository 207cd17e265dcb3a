#pragma once

#include <memory>
#include <string_view>

#include "assets/file_manifest.h"
#include "core/collections/text_map.h"

namespace Pellix {

class JsonTextReader;

/// The manifest as JSON: `{"paths":{"PATH":{"crc":"9A0B1C2D","version":1,"size":123}, …}}`. The
/// names of the three values may differ, but not their order; text around the paths is ignored.
/// Paths are found whatever their case.
class RemoteFileManifest final : public IFileManifest {
 public:
  struct Entry {
    std::string Checksum;
    int32_t Version = 0;
    int32_t Bytes = 0;
  };

  /// Null, with the reason in the log, if the text is invalid.
  static std::unique_ptr<RemoteFileManifest> Parse(std::string_view text);

  std::optional<ManifestFile> Find(std::string_view path) const override;
  void ReportMissing(std::string_view path) const override;
  /// By path in lower case.
  const TextMap<Entry>& GetFiles() const { return files_; }

 private:
  void ReadFiles(JsonTextReader& reader);

  TextMap<Entry> files_;
};

}  // namespace Pellix
