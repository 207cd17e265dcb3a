#pragma once

#include <string_view>

#include "core/vantor.h"
#include "platform/scenes/scene_object.h"
#include "platform/text/enum_table.h"

namespace Vantor {

/// The purpose that a script gives for its music. Has no effect.
PELLIX_ENUM(ScriptAudioContext, None, Menu, Cinematic, Battle);

/// The payload of `ScriptAudioMusicTriggered`, `ScriptAudioEffectTriggered` and
/// `ScriptAudioEffectStopped`, whose `Uid` is a row of the sheet `Audio`, and of
/// `ActionAudioTriggered`, where it is a row of `ActionAudio`.
struct AudioEventInfo final : Object {
  explicit AudioEventInfo(std::string_view uid, Ref<SceneObject> source = nullptr)
      : Uid(uid), Source(source) {}

  std::string_view Uid;
  /// The object that the sound comes from; null if it sounds the same everywhere.
  Ref<SceneObject> Source;
};

/// Base class of those payloads of `WipeInStarted` that let the music continue.
class KeepsMusic : public Object {};

}  // namespace Vantor
