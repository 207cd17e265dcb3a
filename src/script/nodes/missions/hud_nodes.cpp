// Nodes that control the HUD by events.

#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/payloads/hud_payloads.h"
#include "game/payloads/mission_payloads.h"
#include "network/replication/network_utils.h"
#include "screens/hud/hud_screen.h"
#include "script/nodes/missions/mission_nodes.h"
#include "script/nodes/node_kit.h"

namespace Vantor {
namespace {

/// Connect "Warning Id" to the node that fires the shot, so that the shot ends the warning.
class HudProjectileWarningNode final : public ScriptNode {
  void Trigger(Flow flow) {
    const Ref<HudScreen> hud = Service::GetScreenManager().GetScreen<HudScreen>();
    const uint32_t id = hud ? hud->GetNextProjectileWarningId() : 0;
    warning_id_.Value = static_cast<int32_t>(id);
    SendSimEvent(EventId::HudDangerAlertProjectileWarned,
                 ProjectileWarningInfo(target_.GetValue(), id, source_.GetValue()));
    out_.Call(flow);
  }

  ScriptInput<&HudProjectileWarningNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<Entity*> target_{this, "Potential Target"};
  SelfInput source_{this, "Source"};
  StoredOutput<int32_t> warning_id_{this, "Warning Id"};
  ScriptOutput out_{this, "Out"};
};

class HudShowNotificationNode final : public ScriptNode {
  void Preload() override { SendClientEvent(EventId::HudNotificationCached, ReadModel()); }
  void Trigger(Flow flow) {
    SendClientEvent(EventId::HudNotificationShown, ReadModel());
    out_.Call(flow);
  }
  HudNotificationModel ReadModel() {
    HudNotificationModel model;
    model.HasIcon = show_icon_.GetValue();
    model.IsRed = is_red_.GetValue();
    model.IsBlue = !model.IsRed;
    model.StringId = string_id_.GetValue().Get();
    model.StringArg = string_arg_.GetValue().Get();
    return model;
  }

  ScriptInput<&HudShowNotificationNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<bool> show_icon_{this, "Show Icon"};
  ValueInput<bool> is_red_{this, "Effect Color"};
  NameInput<&ColumnTypes::TextId> string_id_{this, "String Id"};
  ValueInput<TextValue> string_arg_{this, "String Arg"};
  ScriptOutput out_{this, "Out"};
};

class HudToggleDamageBorderNode final : public ScriptNode {
  template <bool is_shown>
  void Toggle(Flow flow) {
    SendClientEvent(EventId::HudDamageIndicatorShown, Boxed(is_shown));
    out_.Call(flow);
  }

  ScriptInput<&HudToggleDamageBorderNode::Toggle<true>> show_{this, "Show"};
  ScriptInput<&HudToggleDamageBorderNode::Toggle<false>> hide_{this, "Hide"};
  ScriptOutput out_{this, "Out"};
};

/// For events where any payload means "on", and none means "off".
void SendHudSwitch(EventManager& events, EventId id, bool is_on) {
  Boxed<bool> on(true);
  events.SendEvent(id, is_on ? &on : nullptr);
}

void ToggleHudFlashing(bool weapon, bool special, bool left, bool right) {
  EventManager& events = Service::GetClientEventManager();
  SendHudSwitch(events, EventId::HudFireWeaponButtonFlashToggled, weapon);
  SendHudSwitch(events, EventId::HudFireSpecialButtonFlashToggled, special);
  SendHudSwitch(events, EventId::HudDashLeftButtonFlashToggled, left);
  SendHudSwitch(events, EventId::HudDashRightButtonFlashToggled, right);
}

/// Without a payload, `EventId::HudWaveCounterUpdated` hides the counter.
void UpdateWaveCounter(bool is_shown, int32_t current, int32_t total) {
  if (!is_shown) return SendClientEvent(EventId::HudWaveCounterUpdated);
  SendClientEvent(EventId::HudWaveCounterUpdated, Pair(current, total));
}

const NodeFunction kHudFunctions[] = {
    {"HudSetDangerAlertActiveNode",
     {"Function"},
     [](bool is_on) {
       SendHudSwitch(Service::GetSim().GetEventManager(), EventId::HudDangerAlertActive, is_on);
     }},
    {"HudUpdatePvpScoreNode",
     {"Team A Score", "Team B Score"},
     [](int32_t team_a, int32_t team_b) {
       // A client gets the score from the server, since it may miss deaths on a bad connection.
       if (!NetworkUtils::IsAuthoritativeSim()) return;
       SendSimEvent(EventId::PvpScoreUpdated, PvpScoreEventInfo(team_a, team_b));
     }},
};

const NodeFunction kScreenFunctions[] = {
    {"HudSetVisibleNode",
     {"Function"},
     [](bool show) { SendClientEvent(EventId::HudShown, Boxed(show)); }},
    {"HudToggleFlashingNode",
     {"Fire Weapon Button", "Fire Special Button", "Dash Left Button", "Dash Right Button"},
     ToggleHudFlashing},
    {"HudUpdateWaveCounterNode",
     {"Show Wave Counter", "Current Wave", "Total Waves"},
     UpdateWaveCounter},
};

}  // namespace

void AddHudNodes(NodeTypes& types) {
  types.Add<HudProjectileWarningNode>("Vantor.Script.Nodes.UI.Custom.HUD.HudProjectileWarningNode");
  types.AddFunctions("Vantor.Script.Nodes.UI.Custom.HUD.{0}", kHudFunctions);
  const NodeTypes::ForPlayer for_player(types);
  types.Add<HudShowNotificationNode>("Vantor.Script.Nodes.UI.Custom.HUD.HudShowNotificationNode");
  types.Add<HudToggleDamageBorderNode>(
      "Vantor.Script.Nodes.UI.Custom.HUD.HudToggleDamageBorderNode");
  types.AddFunctions("Vantor.Script.Nodes.UI.Custom.HUD.{0}", kScreenFunctions);
}

}  // namespace Vantor
