#pragma once

#include "content/schema/character_words.h"
#include "content/schema/sheet_id.h"

namespace Vantor {

// All characters: heroes, enemies, troops and bosses.
PELLIX_SHEET(SheetId::Characters,
             CharactersColumnId,
             (AbilityId, RowOf(SheetId::Abilities)),
             (AimSpeed, Float),
             (AnimationAssetBattle, kArt),
             (AnimationAssetUI, kArt),
             (AssetName, kShape),
             (AssetNameUI, kArt),
             (AttachmentAssetsUI, kArts),
             (AttachmentLocatorsUI, Strings),
             (Avatar, RowOf(SheetId::Avatars)),
             (BehaviorUid, RowOf(BehaviorContentsManifestSheetId::BehaviorsManifest)),
             (CharacterType, OneOf<CharacterType>()),
             (CleanupTime, Int),
             (CombatIcon, String),
             (CoverAbilityId, RowOf(SheetId::Abilities)),
             (DestinyAbilityId, RowOf(SheetId::Abilities)),
             (DevelopmentStatus, OneOf<DevelopmentStatus>()),
             (DisplayNameStringId, TextId),
             (EyeHeightOffset, Float),
             (FaceAimingDirection, Bool),
             (ForceSeekTarget, Bool),
             (GroupId, RowOf(SheetId::GroupComponentData)),
             (HasPersonalCover, Bool),
             (HealthComponentDataUid, RowOf(SheetId::HealthComponentData)),
             (HitRateSizeModifier, Float),
             (IconCameraEye, Floats),
             (IconCameraPoi, Floats),
             (IconCameraPoiTorso, Floats),
             (IsCollectible, Bool),
             (MeleeDefenseWeaponId, RowOf(SheetId::MeleeWeapons)),
             (MeleeWeaponId, RowOf(SheetId::MeleeWeapons)),
             (MovementSpeed, Float),
             (Name, String),
             (OnActiveTimeline, RowOf(SheetId::ActionTimeline)),
             (OnAmbientHaltAudioEvt, RowOf(SheetId::ActionAudio)),
             (OnAmbientMoveAudioEvt, RowOf(SheetId::ActionAudio)),
             (OnDeactivateTimeline, RowOf(SheetId::ActionTimeline)),
             (OnDeathTimeline, RowOf(SheetId::ActionTimeline)),
             (OnFootstepTimeline, RowOf(SheetId::ActionTimeline)),
             (PassiveAbilityId, RowOf(SheetId::Abilities)),
             (Rarity, String),
             (ReleaseTime, Date),
             (RivalCharacterIds, RowsOf(SheetId::Characters)),
             (Role, String),
             (RotateSpeed, Float),
             (ScriptComponentDataUid, RowOf(SheetId::ScriptComponentData)),
             (Shard, RowOf(SheetId::InventoryItems)),
             (StartingLevel, Int),
             (StartingRank, Int),
             (StartingSlotLevels, Ints),
             (Tags, RowsOf(SheetId::Tags)),
             (UiSlotRotations, Floats),
             (UnlockModelPos, Floats),
             (UpgradeSlots, RowsOf(SheetId::CharacterUpgradeSlot)),
             (UsesCover, Bool),
             (VisionRange, Float),
             (WeaponHeightOffset, Float),
             (WeaponIds, RowsOf(SheetId::Weapons)));

// The experience that a character needs to reach each level from the one before.
PELLIX_SHEET(SheetId::CharacterLevelTable, CharacterLevelTableColumnId, (Level, Int), (Xp, Int));

// What each rank costs.
PELLIX_SHEET(SheetId::CharacterRankTable,
             CharacterRankTableColumnId,
             (Currency, Int),
             (Rank, Int),
             (Shards, Int),
             (Tier, Int));

// The slots that characters can upgrade. `Buffs` are shown as icons.
PELLIX_SHEET(SheetId::CharacterUpgradeSlot,
             CharacterUpgradeSlotColumnId,
             (Buffs, RowsOf(SheetId::Buffs)),
             (DescriptionId, TextId),
             (Icon, String),
             (NameId, TextId),
             (Type, TextId),
             (UnlockLevel, Int));

// The character, role and slots for which an upgrade item can be used.
PELLIX_SHEET(SheetId::CharacterUpgrades,
             CharacterUpgradesColumnId,
             (CharacterUid, RowOf(SheetId::Characters)),
             (Role, String),
             (Type, String),
             (Types, Strings));

// What each upgrade tier costs, by type of slot.
PELLIX_SHEET(SheetId::UpgradeSlotsTierTable,
             UpgradeSlotsTierTableColumnId,
             (Cost, Int),
             (Tier, Int),
             (Type, String));

// The experience that an account needs at each level to reach the next one.
PELLIX_SHEET(SheetId::AccountLevel, AccountLevelColumnId, (Level, Int), (Xp, Int));

// Portraits, such as those that players choose for themselves.
PELLIX_SHEET(SheetId::Avatars,
             AvatarsColumnId,
             (AssetName, String),
             (DevelopmentStatus, OneOf<DevelopmentStatus>()));

// Squads of troops. A player takes one into the arena.
PELLIX_SHEET(SheetId::Squads,
             SquadsColumnId,
             (AssetName, String),
             (Characters, RowsOf(SheetId::Characters)),
             (DevelopmentStatus, OneOf<DevelopmentStatus>()),
             (ReleaseTime, Date),
             (Role, String),
             (Tags, RowsOf(SheetId::Tags)));

// How abilities change a player's costs.
PELLIX_SHEET(SheetId::PlayerModifiers,
             PlayerModifiersColumnId,
             (PlayerModifierType, String),
             (Value, Int));

// Properties of characters, and the buffs that each property gives them.
PELLIX_SHEET(SheetId::Tags,
             TagsColumnId,
             (BuffEffects, RowsOf(SheetId::Buffs)),
             (TagAspect, OneOf<TagAspect>()));

}  // namespace Vantor
