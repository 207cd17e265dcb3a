#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about the shop, money and items.

/// Arguments of "player.store.autoRefresh" and "player.store.claimDailyCrate".
struct StoreArgs : PlayerIdChecksumArgs {
  OptionalText StoreUid;
  bool IsSeen = false;

  JSON_RECORD(StoreUid, IsSeen, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.store.purchaseItem".
struct StoreItemArgs : StoreArgs {
  OptionalText ItemUid;
  int32_t Quantity = 0;
  /// The offer's index in the store's list; -1 finds it by item and quantity.
  int32_t Index = 0;
  bool IsPackPurchase = false;

  JSON_RECORD(ItemUid, Quantity, Index, IsPackPurchase, MembersOf<StoreArgs>());
};

/// Arguments of "player.store.purchaseBundle".
struct StoreBundleArgs : StoreArgs {
  OptionalText BundleUid;
  /// The offer's index in the store's list; -1 searches for `BundleUid`.
  int32_t Index = 0;

  JSON_RECORD(BundleUid, Index, MembersOf<StoreArgs>());
};

/// Arguments of "player.currency.convertSoft" and "player.currency.convertEnergy".
struct CurrencyConversionArgs : PlayerIdChecksumArgs {
  /// How much is bought, not the price.
  int32_t Amount = 0;
  /// What the money will pay for, for statistics. Only set for soft currency.
  OptionalText Uid;
  OptionalText Context;

  JSON_RECORD(Amount, Uid, Context, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.store.claimEnergyReward".
struct ClaimEnergyArgs : PlayerIdChecksumArgs {
  JSON_RECORD(MembersOf<PlayerIdChecksumArgs>());
};

struct InventoryItemSetArgs : PlayerIdChecksumArgs {
  /// A uid, or "all" for all items of the type.
  OptionalText ItemUid;
  OptionalText Type;
  int32_t Quantity = 0;

  JSON_RECORD(ItemUid, Type, Quantity, MembersOf<PlayerIdChecksumArgs>());
};

struct BundleExpirationArgs : PlayerIdChecksumArgs {
  int32_t ExpireInSecondsFromNow = 0;

  JSON_RECORD(ExpireInSecondsFromNow, MembersOf<PlayerIdChecksumArgs>());
};

}  // namespace Vantor::TarvoShared
