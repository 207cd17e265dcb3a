#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/date_time.h"
#include "platform/object.h"

namespace Vantor {

struct Loot;
class StorePurchasable;

struct MissionObjectiveModel {
  std::string ObjectiveName;
  std::string ObjectiveDescription;
  int32_t TargetValue = 0;  // Reached, the objective is complete.
  int32_t CurrentValue = 0;
};

/// A mission of a battle. The script that builds it goes on filling it in, so that everybody who
/// was told of it sees the same.
struct MissionModel {
  std::string MissionName;
  std::string MissionDescription;  // The id of a text.
  bool IsPrimaryMission = false;
  std::vector<std::shared_ptr<MissionObjectiveModel>> Objectives;
  std::vector<std::string> RewardIds;
};

/// What the device tells the player, or has told while the game was away.
struct Notification : Pellix::Object {
  Notification(std::string uid, std::string message, Pellix::DateTime time,
               std::string sound_name = "", std::string key = "", std::string object_id = "")
      : NotificationUid(std::move(uid)),
        Message(std::move(message)),
        SoundName(std::move(sound_name)),
        Key(std::move(key)),
        ObjectId(std::move(object_id)),
        Time(time) {}

  const std::string NotificationUid;
  const std::string Message;
  const std::string SoundName;
  const std::string Key;
  const std::string ObjectId;
  Pellix::DateTime Time;
};

/// A purchase in the game's own currency, on its way from a card of the shop to the shop itself and
/// to those who are told of it. A card uses one for all its purchases.
struct ShopPurchaseEventData : Pellix::Object {
  /// Leaves everything else as it is.
  void Set(std::shared_ptr<StorePurchasable> shop_item) { ShopItem = std::move(shop_item); }
  void Reset() { *this = {}; }

  std::shared_ptr<StorePurchasable> ShopItem;
  bool IsRestockPurchase = false;
  bool IsPackPurchase = false;
  bool IsBuyingAgain = false;
  // For a player who cannot pay. They must hold their screen weakly.
  std::function<void()> NotEnoughGoToStoreCallback;
  std::function<void()> NotEnoughCancelCallback;
  std::vector<std::shared_ptr<Loot>> LootGained;
};

}  // namespace Vantor
