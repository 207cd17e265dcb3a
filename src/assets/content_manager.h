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

/// The kind of server: a plain web server with the newest files, or a content server with a
/// manifest of their versions.
PELLIX_ENUM(ContentManagerMode, Local, Remote);

struct ContentManagerOptions {
  ContentManagerMode Mode = ContentManagerMode::Local;
  /// Ends in "/" in the mode `Remote`, but not in the mode `Local`.
  std::string ContentBaseUrl = {};
  /// Sent to a content server with every request, unless it is empty.
  std::string AccessToken = {};
  /// The version of the content. A stored manifest of the same version is reused; 0 stores none.
  int32_t ManifestVersion = 0;
  std::string ManifestPath = {};
  /// The path of this platform's own manifest; tried first unless it is empty.
  std::string PlatformManifestPath = {};
};

/// Knows which files the content server has, and their addresses. In the mode `Remote` it knows
/// none until the manifest is loaded.
class ContentManager {
 public:
  struct FileInfo {
    std::string Url = {};
    int32_t Version = 0;
    int32_t Size = 0;
    uint32_t Crc = 0;  // 0 if it is unknown.
  };

  explicit ContentManager(ContentManagerOptions options);
  ContentManager(const ContentManager&) = delete;
  ContentManager& operator=(const ContentManager&) = delete;
  ~ContentManager();

  /// Loads the manifest from the disk or the server. To be called once. The operation may be done
  /// at once, and fails without a manifest. `web_manager` must outlive the operation.
  Operation Load(IWebManager& web_manager);

  /// Changes of the base URL or token apply to all URLs requested later.
  ContentManagerOptions& GetOptions() { return options_; }
  int32_t GetManifestVersion() const { return options_.ManifestVersion; }

  // Paths are relative to the server.

  /// None if the manifest lacks the file.
  std::optional<FileInfo> GetFileInfo(std::string_view path) const;
  bool IsPathValid(std::string_view path) const;
  /// Empty or 0 if it is unknown.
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
