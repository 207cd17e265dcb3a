#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/vantor.h"
#include "platform/math/vector.h"
#include "platform/scenes/object.h"
#include "platform/text/enum_table.h"

namespace Vantor {

struct ShopPurchaseEventData;

namespace TarvoShared {
struct Loot;
struct StorePurchasable;
}  // namespace TarvoShared

/// Boxed, the payload of `ShopButtonClicked` and similar events. Without it, the shop opens at the
/// tab used last.
PELLIX_ENUM(ShopTabType, Featured, Chests, Currency, None);

/// The payload of `AllianceCrateOpened`.
struct AllianceCrateRedeemEventInfo final : Object {
  std::string CrateUid;
  std::vector<std::shared_ptr<const TarvoShared::Loot>> Loot;
  /// Called when the player leaves the screen with the rewards.
  std::function<void()> OnContinue;
};

/// The payload of `ChestRedeemStarted`.
struct ChestRedeemEventInfo final : Object {
  std::shared_ptr<const TarvoShared::StorePurchasable> PurchasedItem;
  /// The offer, if it can be bought again; otherwise null.
  std::shared_ptr<const TarvoShared::StorePurchasable> PurchasableItem;
  std::vector<std::shared_ptr<const TarvoShared::Loot>> Loot;
  bool IsInStock = false;
  bool IsPackInStock = false;
  std::function<void(ShopPurchaseEventData&)> OnBuyAgain;
  std::function<void()> OnContinue;
  /// Whether the crate was bought with `OnBuyAgain`, on the screen of the previous crate.
  bool IsBuyingAgain = false;
};

/// The payload of `DailyRivalOpponentInfoReceived`.
struct DailyRivalOpponentInfo final : Object {
  std::string Name;
  std::string AvatarUid;
  int32_t Level = 0;
  int32_t Wins = 0;
  bool DidStatusChange = false;
};

/// The payload of `NewspaperSelected` (from a news item to its link) and `NewspaperSwiped` (from
/// one news item to another).
struct NavigationCookie final : Object {
  NavigationCookie(std::string source, std::string destination)
      : Source(std::move(source)), Destination(std::move(destination)) {}

  std::string Source;
  std::string Destination;
};

/// The payload of `TooltipRequested`.
struct TooltipEventInfo final : Object {
  TooltipEventInfo(std::string character_uid, float length, const Vector3& position)
      : CharacterUid(std::move(character_uid)), Length(length), Position(position) {}

  std::string CharacterUid;
  /// Seconds.
  float Length;
  /// Where the tooltip points.
  Vector3 Position;
};

}  // namespace Vantor
