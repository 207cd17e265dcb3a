// Nodes that choose an output, wait for the start of a battle, or log.

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/mission_words.h"
#include "content/schema/missions_sheets.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "match/battle_context.h"
#include "match/running_battle.h"
#include "network/replication/network_utils.h"
#include "script/nodes/missions/mission_nodes.h"
#include "script/nodes/node_kit.h"

namespace Vantor {
namespace {

/// Fires "Player" for the heroes of players and bots, and "AI" for other characters.
class SwitchEntityControllerNode : public ScriptNode {
 protected:
  virtual void OnOtherEntity(Flow) {}

 private:
  void Trigger(Flow flow) {
    const Entity* entity = entity_.GetValue();
    if (const auto* character = ComponentOf<CharacterComponent>(entity)) {
      (character->IsPlayer() ? player_ : ai_).Call(flow);
    } else if (entity) {
      OnOtherEntity(flow);
    }
  }

  ScriptInput<&SwitchEntityControllerNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<Entity*> entity_{this, "Entity"};
  ScriptOutput player_{this, "Player"};
  ScriptOutput ai_{this, "AI"};
};

/// Adds four outputs, which all fire for an entity that isn't a character, whatever its kind.
class SwitchEntityNode final : public SwitchEntityControllerNode {
  void OnOtherEntity(Flow flow) override {
    for (ScriptOutput& output : others_) output.Call(flow);
  }

  ScriptOutput others_[4] = {
      {this, "ActionPoint"}, {this, "Interactable"}, {this, "MovementNode"}, {this, "TriggerZone"}};
};

class SwitchMissionDifficultyNode final : public ScriptNode {
  void Trigger(Flow flow) {
    const auto& battle = GameService::Get().Battle;
    if (!battle || battle->GetMissionUid().empty()) {
      return Debug::LogError("[SwitchMissionDifficultyNode] - No missionUid set!");
    }
    const auto difficulty =
        EnumTable<MissionDifficulty>::Find(Service::GetContentDatabase().GetString(
            battle->GetMissionUid(), StoryMissionsColumnId::Difficulty, ""));
    if (!difficulty) {
      return Debug::LogError("[SwitchMissionDifficultyNode] - Mission difficulty invalid!");
    }
    by_difficulty_[static_cast<size_t>(*difficulty)].Call(flow);
  }

  ScriptInput<&SwitchMissionDifficultyNode::Trigger> trigger_{this, "Trigger"};
  ScriptOutput by_difficulty_[3] = {{this, "Story"}, {this, "Normal"}, {this, "Hard"}};
};

class SwitchMovementDirectionNode final : public ScriptNode {
  void Trigger(Flow flow) { GetOutput(direction_.GetValue()).Call(flow); }

  ScriptOutput& GetOutput(NodeLinkType direction) {
    const std::string name = EnumTable<NodeLinkType>::GetName(direction);
    const auto found = std::ranges::find(outputs_, name, &ScriptOutput::GetId);
    return found != std::end(outputs_) ? *found : none_;
  }

  ScriptInput<&SwitchMovementDirectionNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<NodeLinkType> direction_{this, "Movement Direction"};
  ScriptOutput outputs_[5] = {
      {this, "Forward"}, {this, "Back"}, {this, "Left"}, {this, "Right"}, {this, "Ai"}};
  ScriptOutput none_{this, "None"};
};

/// Continues when the arena's countdown is over. In missions, which have no clock, waits forever.
class WaitForBattleStartNode final : public ScriptNode {
  void Trigger(Flow flow) {
    flow_ = flow;
    intro_time_ = int64_t{GameUtils::GetGameConstantAsInt("PVP_TIME_INTRO")} * 1000;
    Check(0);
  }

  void Check(uint32_t) {
    const BattleContext* battle = GameService::GetSim().BattleContext.Get();
    const int32_t time = battle ? battle->GetBattleTime() : -1;
    if (time < 0 || time < intro_time_) return next_step_.Start(1);
    next_step_.Stop();
    done_.Call(flow_);
  }

  void OnCancel(bool) override {}

  ScriptInput<&WaitForBattleStartNode::Trigger> trigger_{this, "Trigger"};
  ScriptOutput done_{this, "Done"};
  ScriptTimer<&WaitForBattleStartNode::Check> next_step_{this};
  Flow flow_;
  int64_t intro_time_ = 0;
};

/// Logs an error, and sends it to the crash reports.
class LogHandledExceptionNode final : public ScriptNode {
  void Trigger(Flow flow) {
    std::vector<std::string> objects;
    for (const auto& object : objects_) objects.push_back(object.GetValue().ToText());
    const std::vector<FormatArgument> arguments(objects.begin(), objects.end());
    const std::string text = FormatArguments(message_.GetValue().Get(), arguments);
    Analytics::LogHandledException(Exception(text));
    Debug::LogError(text);
    out_.Call(flow);
  }

  ScriptInput<&LogHandledExceptionNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<TextValue> message_{this, "Message"};
  PortList<ValueInput<AnyValue>> objects_{this, "Object ", 1};
  ScriptOutput out_{this, "Out"};
};

const NodeFunction kBattleUtilities[] = {
    NodeFunction::Branch("Utilities.Switches.SwitchClientServerNode", {},
                         NetworkUtils::IsAuthoritativeSim, "Server", "Client"),
    {"Values.MovementDirectionValueNode", {""}, [](NodeLinkType direction) { return direction; }},
    // Logs nothing, only passes the flow on.
    {"DebugNodes.Log.LogEntityNode", {"Entity"}, [](Entity*) {}},
};

}  // namespace

void AddBattleSwitchNodes(NodeTypes& types) {
  const std::string prefix = "Vantor.Script.Nodes.";
  types.Add<SwitchEntityControllerNode>(prefix + "Utilities.Switches.SwitchEntityControllerNode");
  types.Add<SwitchEntityNode>(prefix + "Utilities.Switches.SwitchEntityNode");
  types.Add<SwitchMissionDifficultyNode>(prefix + "Utilities.Switches.SwitchMissionDifficultyNode");
  types.Add<SwitchMovementDirectionNode>(prefix + "Utilities.Switches.SwitchMovementDirectionNode");
  types.Add<WaitForBattleStartNode>(prefix + "Utilities.Timers.WaitForBattleStartNode");
  types.Add<LogHandledExceptionNode>(prefix + "DebugNodes.Log.LogHandledExceptionNode");
  types.AddFunctions("Vantor.Script.Nodes.{0}", kBattleUtilities);
}

}  // namespace Vantor
