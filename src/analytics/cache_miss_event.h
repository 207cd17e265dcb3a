#pragma once

#include <string>

#include "core/vantor.h"
#include "platform/scenes/object.h"
#include "platform/text/enum_table.h"

namespace Vantor {

/// Where a bundle stands with the downloads. The backend's reports know these names.
PELLIX_ENUM(WebAssetStatus, Cached, BackgroundGated, BackgroundQueued, BackgroundFetching,
            ForegroundFetching, NotDownloaded);

/// The payload of `AssetLoadNotCached`: the player has to wait for a download.
struct BackgroundDownloadCacheMissEventCookie : Object {
  std::string AssetName;
  WebAssetStatus Status = WebAssetStatus::NotDownloaded;
};

}  // namespace Vantor
