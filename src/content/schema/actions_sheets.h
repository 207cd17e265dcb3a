#pragma once

#include "content/schema/combat_words.h"
#include "content/schema/sheet_id.h"

namespace Vantor {

// Timelines: the actions, the time of each in milliseconds, and the actions to run if cancelled.
PELLIX_SHEET(SheetId::ActionTimeline,
             ActionTimelineColumnId,
             (Actions, kActions),
             (CancelActions, kActions),
             (Times, Ints),
             (TotalTime, Int));

// Sets a parameter of an animator; an integer may be random, up to `IntegerMax`.
PELLIX_SHEET(SheetId::ActionAnimation,
             ActionAnimationColumnId,
             (Boolean, Bool),
             (Float, Float),
             (Integer, Int),
             (IntegerMax, Int),
             (ParamName, String),
             (Type, OneOf<AnimationParamType>()));

// Plays an audio event.
PELLIX_SHEET(SheetId::ActionAudio, ActionAudioColumnId, (AudioUid, RowOf(SheetId::Audio)));

// Fires a projectile from a locator. The weapon's charge or target may select another projectile.
PELLIX_SHEET(SheetId::ActionFire,
             ActionFireColumnId,
             (ChargeOverrideValue, Floats),
             (LocatorName, String),
             (OffsetX, Float),
             (OffsetY, Float),
             (OffsetZ, Float),
             (OverrideTags, Strings),
             (Projectile, RowOf(SheetId::Projectiles)),
             (ProjectileChargeOverride, RowsOf(SheetId::Projectiles)),
             (ProjectileOverride, RowOf(SheetId::Projectiles)),
             (VfxKey, String));

// Starts or ends a shield: a volume in which projectiles are stopped or deflected.
PELLIX_SHEET(SheetId::ActionProjectileProtection,
             ActionProjectileProtectionColumnId,
             (Activate, Bool),
             (Key, String),
             (OnViewCollideActions, kActions),
             (Tags, Strings),
             (Type, OneOf<ProjectileProtectionType>()),
             (VolumeId, RowOf(SheetId::Volumes)));

// Shows or removes a visual effect, at a locator or a position.
PELLIX_SHEET(SheetId::ActionVFX,
             ActionVFXColumnId,
             (DetachTime, Float),
             (EnvObjectMapping, RowOf(SheetId::EnvironmentObjectMapping)),
             (Key, String),
             (LocatorName, String),
             (RemainOnDeath, Bool),
             (RemoveTime, Float),
             (Type, OneOf<VfxActionType>()),
             (UseLocation, Bool),
             (Vfx, kArt),
             (VfxPreloadCount, Int));

// The game's sounds and the events of the audio bank that play them.
PELLIX_SHEET(SheetId::Audio,
             AudioColumnId,
             (AudioMiddlewareEventName, kAudioEvent),
             (AudioMiddlewareParameter, String));

PELLIX_SHEET(SheetId::Music, MusicColumnId, (AssetName, String));

PELLIX_SHEET(SheetId::Cinematics,
             CinematicsColumnId,
             (AssetName, kArt),
             (IsUiCinematic, Bool),
             (MissionUid, RowOf(SheetId::StoryMissions)));

// The lighting of maps.
PELLIX_SHEET(SheetId::LightPacks, LightPacksColumnId, (AssetName, String), (Type, String));

// Effects of the user interface, such as those of crates.
PELLIX_SHEET(SheetId::UiVfx, UiVfxColumnId, (AssetName, kArt));

// Elements that scripts use, by their path in the tree of screens.
PELLIX_SHEET(SheetId::UIElements, UIElementsColumnId, (ElementPath, Strings));

// The menus to open below the screen of a deep link.
PELLIX_SHEET(SheetId::UIDeepLinkNavStack,
             UIDeepLinkNavStackColumnId,
             (OrderedMenuNavList, Strings));

}  // namespace Vantor
