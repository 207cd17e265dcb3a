#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <variant>

#include "platform/bundles/bundle.h"
#include "platform/scenes/routine.h"
#include "platform/system/bytes.h"
#include "platform/text/enum_table.h"
#include "platform/web/web_request.h"

namespace Pellix {

PELLIX_ENUM(WebAssetType, Unknown, Bundle, BundledObject, BundledText, BundledBinary,
            StandaloneText, StandaloneBinary);
PELLIX_ENUM(WebAssetLocation, Unknown, WebServer, StreamingAssets);

/// What a fetch delivers: nothing, the body as text or bytes, or an open bundle.
using WebAsset = std::variant<std::monostate, std::string, Bytes, Ref<Bundle>>;

/// `error` is empty on success. `is_lost`: the fetch failed because no complete response arrived.
using OnFetchDelegate = std::function<void(WebAsset asset, const std::string& error, bool is_lost)>;
using OnFetchRequestedDelegate =
    std::function<void(WebAssetLocation location, const std::string& url, int version)>;

/// How long a fetch is retried while no server responds: for some seconds, or until one does.
enum class Patience { Limited, UntilAnswered };

struct FetchOrder {
  /// A web address, or the path of a shipped file.
  std::string Url;
  WebAssetType Type = WebAssetType::StandaloneBinary;
  WebAssetLocation Location = WebAssetLocation::WebServer;
  /// The bundle's version; with 0, the bundle isn't cached.
  int Version = 0;
  /// The CRC-32 of the bundle; 0 if unknown. If it is known, only a matching file is cached.
  uint32_t Crc = 0;
  /// Posted as a form unless it is empty.
  WebRequest::Fields Form = {};
  WebRequest::Fields Headers = {};
  Pellix::Patience Patience = Patience::Limited;
  OnFetchDelegate OnFetch = {};
};

/// Fetches on behalf of the game: it limits connections, tries again, and then calls back once.
class IWebManager {
 public:
  virtual ~IWebManager() = default;

  /// The fetch is a routine. If it is stopped, as an `OwnedRoutine` does in its destructor,
  /// `OnFetch` is not called.
  virtual RoutineHandle Fetch(FetchOrder order) = 0;
  /// Whether a request for exactly this address is under way.
  virtual bool IsFetching(const std::string& url) const = 0;
  virtual int GetActiveRequestsCount() const = 0;
  /// While the player can only wait, fetches from the web are retried until a server responds.
  virtual void SetPlayerWaiting(bool is_waiting) = 0;
  /// Whether the player can only wait, and no server responds.
  virtual bool IsPlayerWaitingInVain() const = 0;
  /// Stops all fetches, including waiting ones, without calling `OnFetch`.
  virtual void CancelAll() = 0;
};

}  // namespace Pellix
