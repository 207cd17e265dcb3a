#pragma once

#include <string>

#include "core/vantor.h"
#include "platform/scenes/object.h"
#include "platform/text/enum_table.h"

namespace Vantor {

/// The download state of a bundle. The backend's reports use these names.
PELLIX_ENUM(WebAssetStatus, Cached, BackgroundGated, BackgroundQueued, BackgroundFetching,
            ForegroundFetching, NotDownloaded);

/// The payload of `AssetLoadNotCached`, which reports that a load has to wait for a download.
struct BackgroundDownloadCacheMissEventCookie : Object {
  std::string AssetName;
  WebAssetStatus Status = WebAssetStatus::NotDownloaded;
};

}  // namespace Vantor
