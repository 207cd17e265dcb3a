#include "player_meta/alliance_utils.h"

#include "device/feature_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"

namespace Vantor {

bool AllianceUtils::IsAllianceUnlocked() {
  return FeatureUtils::IsAllianceFeatureAvailable() &&
         PlayerMetaUtils::GetLevel() >=
             TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::ALLIANCE_UNLOCK_LEVEL);
}

}  // namespace Vantor
