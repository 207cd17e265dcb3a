// Nodes that play music and sounds. They only send events.

#include "combat/entity_utils.h"
#include "content/schema/sheet_id.h"
#include "game/event_observers.h"
#include "presentation/audio/audio_payloads.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/staging/staging_nodes.h"

namespace Vantor {
namespace {

using AudioUid = NameOf<SheetId::Audio>;

void SendAudioEvent(EventId id, const AudioUid& uid, const Entity* source = nullptr) {
  if (uid.Get().empty()) return;
  SendSimEvent(
      id, AudioEventInfo(uid.Get(), source ? EntityUtils::GetEntitySceneObject(*source) : nullptr));
}

const NodeFunction kAudioActions[] = {
    NodeFunction("PlayMusicNode", {"Audio UID", "Script Audio Context"},
                 [](const AudioUid& uid, ScriptAudioContext) {
                   SendAudioEvent(EventId::ScriptAudioMusicTriggered, uid);
                 })
        .IgnoringCancel(),
    {"StopAudioEffectNode",
     {"Audio UID"},
     [](const AudioUid& uid) { SendAudioEvent(EventId::ScriptAudioEffectStopped, uid); }},
    {"TriggerAudioEffectNode",
     {"Entity", "Audio UID"},
     [](Self self, const AudioUid& uid) {
       SendAudioEvent(EventId::ScriptAudioEffectTriggered, uid, self.Entity);
     }},
};

}  // namespace

void AddAudioNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.Audio.{0}", kAudioActions);
}

}  // namespace Vantor
