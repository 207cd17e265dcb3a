#pragma once

#include <string_view>

#include "core/vantor.h"
#include "platform/scenes/scene_object.h"
#include "platform/text/enum_table.h"

namespace Vantor {

/// The purpose that a script gives for its music. Has no effect.
PELLIX_ENUM(ScriptAudioContext, None, Menu, Cinematic, Battle);

/// Goes with `ScriptAudioMusicTriggered`, `ScriptAudioEffectTriggered` and
/// `ScriptAudioEffectStopped`, which name a row of the sheet `Audio`, and with
/// `ActionAudioTriggered`, which names one of `ActionAudio`.
struct AudioEventInfo final : Object {
  explicit AudioEventInfo(std::string_view uid, Ref<SceneObject> source = nullptr)
      : Uid(uid), Source(source) {}

  std::string_view Uid;
  /// Null for what sounds the same everywhere.
  Ref<SceneObject> Source;
};

/// Base of the payloads of a `WipeInStarted` during which the music continues.
class KeepsMusic : public Object {};

}  // namespace Vantor
