#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/scenes/operation.h"
#include "platform/scenes/routine.h"
#include "platform/system/bytes.h"
#include "platform/text/enum_table.h"

namespace Pellix {

class IFileManifest;
class IWebManager;

/// Who serves the content: a plain web server with the newest files, or a content server with a
/// manifest of their versions.
PELLIX_ENUM(ContentManagerMode, Local, Remote);

struct ContentManagerOptions {
  ContentManagerMode Mode = ContentManagerMode::Local;
  /// With a final "/" for a content server.
  std::string ContentBaseUrl = {};
  /// Sent to a content server with every address unless it is empty.
  std::string AccessToken = {};
  /// Of the content as a whole; a kept manifest of the same version is used unasked. 0 keeps none.
  int32_t ManifestVersion = 0;
  std::string ManifestPath = {};
  /// The same for this platform alone; tried first unless it is empty.
  std::string PlatformManifestPath = {};
};

/// Knows which files the content server has, and their addresses. Until the manifest of a
/// remote one is there, it knows none.
class ContentManager {
 public:
  struct FileInfo {
    std::string Url = {};
    int32_t Version = 0;
    int32_t Size = 0;
  };

  explicit ContentManager(ContentManagerOptions options);
  ContentManager(const ContentManager&) = delete;
  ContentManager& operator=(const ContentManager&) = delete;
  ~ContentManager();

  /// Gets the manifest, from where it was kept or from the server; once. The operation may be done
  /// at once, and fails when there is none to be had. `web_manager` must last as long.
  Operation Load(IWebManager& web_manager);

  /// A new base address or token counts for all later answers.
  ContentManagerOptions& GetOptions() { return options_; }
  int32_t GetManifestVersion() const { return options_.ManifestVersion; }

  // By path relative to the server.

  /// None if the server has no such file.
  std::optional<FileInfo> GetFileInfo(std::string_view path) const;
  bool IsPathValid(std::string_view path) const;
  /// Empty if it is unknown.
  std::string GetFileCrc(std::string_view path) const;

 private:
  Routine LoadRemote(IWebManager& web_manager);
  void ReadKept(const std::string& path);
  void ReadFetched(const std::string& path, Bytes bytes);
  std::string GetUrl(std::string_view address) const;

  ContentManagerOptions options_;
  std::unique_ptr<IFileManifest> manifest_;
  Operation loaded_;
  OwnedRoutine routine_;
};

}  // namespace Pellix
