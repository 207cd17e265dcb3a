#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "assets/file_manifest.h"
#include "platform/enum_table.h"
#include "platform/operation.h"
#include "platform/routine.h"

namespace Pellix {

class IWebManager;

/// Who serves the content: a plain web server with the newest files, or a content server with a
/// manifest of their versions.
PELLIX_ENUM(ContentManagerMode, Local, Remote);

struct ContentManagerOptions {
  ContentManagerMode Mode = ContentManagerMode::Local;
  /// With a final "/" for a content server.
  std::string ContentBaseUrl = {};
  /// Sent with every address unless it is empty.
  std::string AccessToken = {};
  /// Raised with each change of the content; a kept manifest of the same version is used unasked.
  int32_t ManifestVersion = 0;
  std::string ManifestPath = {};
  /// The same for this platform alone; tried first unless it is empty.
  std::string PlatformManifestPath = {};
};

/// Knows which files the content server has, and their addresses.
class ContentManager {
 public:
  explicit ContentManager(ContentManagerOptions options);

  /// Gets the manifest, from where it was kept or from the server; once. The operation fails when
  /// there is none to be had. `web_manager` must last as long.
  Operation Load(IWebManager& web_manager);

  struct FileInfo {
    std::string Url = {};
    int32_t Version = 0;
    int32_t Size = 0;
  };
  /// None, with a line in the log, if the server has no such file.
  std::optional<FileInfo> GetFileInfo(std::string_view path) const;
  bool IsPathValid(std::string_view path) const;
  /// Empty if it is unknown.
  std::string_view GetFileCrc(std::string_view path) const;
  int32_t GetManifestVersion() const { return options_.ManifestVersion; }

 private:
  Routine Run(IWebManager& web_manager);
  std::string GetToken() const;

  ContentManagerOptions options_;
  std::unique_ptr<FileManifest> manifest_;
  Operation loaded_;
  OwnedRoutine routine_;
};

}  // namespace Pellix
