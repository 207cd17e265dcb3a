#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "platform/text/enum_table.h"

namespace Pellix {

struct ManifestEntry;

/// What a download is for, which determines the rules for its priority.
PELLIX_ENUM(ContentType, Unspecified, MainCharacter, UiCharacter, UiFeaturedCharacter, UiLightpack,
            UiVfx, LevelCharacter, LevelLightpack, CinematicLightpack, Cinematic, LevelVfx,
            LevelAsset, LevelMap, Script, Behavior, Audio);

/// A bundle that may be downloaded ahead of need.
struct AssetQueueInfo {
  static constexpr int32_t MIN_VALUE = 0;
  static constexpr int32_t MAX_VALUE = 9;

  std::string AssetName;
  ContentType Type = ContentType::Unspecified;
  /// If this item was queued as a dependency, the item that needs it; else null.
  std::shared_ptr<AssetQueueInfo> Owner;

  std::shared_ptr<ManifestEntry> Entry;  // Items with the same entry share a download.
  std::string Url;
  int32_t Version = 0;
  int32_t Bytes = 0;
  uint32_t Crc = 0;  // 0 if it is unknown.

  int32_t Priority = 0;  // The highest is loaded first.
  bool UrgentNeed = false;
  // How likely the player is to need the bundle soon, and how interested he seems. `QueueInfoUtils`
  // keeps both from `MIN_VALUE` to `MAX_VALUE`.
  int32_t InteractionLikelihood = 0;
  int32_t PlayerInterest = 0;
  int32_t PriorityBias = 0;  // Decides between items that are otherwise equal.
};

/// Changes the fields that determine items' priority. One item is passed as `{&item, 1}`.
struct QueueInfoUtils {
  using Items = std::span<const std::shared_ptr<AssetQueueInfo>>;

  static void SetUrgent(Items items, bool value);
  static void SetInterest(Items items, int32_t value);
  static void AdjustInterest(Items items, int32_t delta);
  static void SetInteractionLikelihood(Items items, int32_t value);
  static void AdjustInteractionLikelihood(Items items, int32_t delta);
  static void SetBias(Items items, int32_t value);
  static void AdjustBias(Items items, int32_t delta);
};

}  // namespace Pellix
