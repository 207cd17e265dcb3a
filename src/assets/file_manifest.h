#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Pellix {

/// A server's entry for one of its files.
struct ManifestFile {
  /// Relative to the server's base address.
  std::string Address;
  int32_t Version = 0;
  int32_t Size = 0;
  std::string Crc = {};  // 8 upper-case hexadecimal digits; empty or 0 if unknown.
};

/// Knows the files of a server by their relative paths.
class IFileManifest {
 public:
  /// Larger manifests are refused. Enough for some 200,000 files.
  static constexpr size_t MAX_BYTES = size_t{32} << 20;
  /// A file whose entry has the version of the whole content. Not every server has this file.
  static constexpr const char* VERSION_PATH = "version";

  /// Reads the JSON or the binary form; the first byte tells which. Null, with the reason in the
  /// log, if the file is invalid.
  static std::unique_ptr<IFileManifest> Parse(ByteView bytes);

  virtual ~IFileManifest() = default;

  virtual std::optional<ManifestFile> Find(std::string_view path) const = 0;
  /// Called if the address of a missing file is requested.
  virtual void ReportMissing(std::string_view /*path*/) const {}
};

/// For a plain web server or a folder, which is assumed to have every file, without versions.
class LocalFileManifest final : public IFileManifest {
 public:
  std::optional<ManifestFile> Find(std::string_view path) const override {
    return ManifestFile{.Address = "/" + std::string(path)};
  }
};

}  // namespace Pellix
