/*
 * Decides what this device may do from rows of the content, so features can differ by model
 * without a change of code. Only the check for the UI cache goes by the memory instead.
 */
#include "device/feature_utils.h"

#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "core/host/service.h"
#include "core/vantor.h"
#include "game/game_utils.h"
#include "platform/device/system_info.h"
#include "platform/text/text.h"

namespace Vantor {

// The lowercase model name finds the name of a feature set, and that set's row holds the flag.
// Models that aren't listed use the default set.
static bool HasFeature(Column feature) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view features = content.GetString(Text::ToLower(SystemInfo::GetDeviceModel()),
                                                      DeviceLODMapColumnId::FeatureSetEntry,
                                                      FeatureUtils::DEFAULT_FEATURESET_UID);
  return content.GetBool(features, feature);
}

bool FeatureUtils::IsHapticAvailable() { return HasFeature(FeatureSetColumnId::HapticSupport); }

bool FeatureUtils::IsAllianceFeatureAvailable() {
  // The server check comes first, so a headless server doesn't look up the feature at all.
  return !Settings::GetInstance().IsHeadlessServer && HasFeature(FeatureSetColumnId::Alliance);
}

bool FeatureUtils::CanCacheUI() {
  return int64_t{SystemInfo::GetSystemMemoryMb()} >=
         GameUtils::GetGameConstantAsUint(Constants::MINIMUM_MEMORY_FOR_UI_CACHING);
}

}  // namespace Vantor
