// Nodes that describe a mission, begin it and end it.

#include "battle/cinematics/battle_end_sequences.h"
#include "battle/flow/battle_manager.h"
#include "content/configs/constants.h"
#include "content/records/mission_model.h"
#include "content/schema/sheet_id.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "network/replication/network_utils.h"
#include "player_meta/player_meta_utils.h"
#include "script/nodes/missions/mission_nodes.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/base_event_node.h"
#include "teams/battle_results_tracker.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"

namespace Vantor {
namespace {

template <class Record>
using RecordInputs = PortList<ValueInput<std::shared_ptr<Record>>>;

/// The records of all connected inputs.
template <class Record>
std::vector<std::shared_ptr<Record>> ReadRecords(RecordInputs<Record>& inputs) {
  std::vector<std::shared_ptr<Record>> records;
  // Inputs that yield null are skipped, so the result can be shorter than the port list, and a
  // position in it need not match a port. The order of the ports is kept.
  for (const auto& input : inputs) {
    if (auto record = input.GetValue()) records.push_back(std::move(record));
  }
  return records;
}

/// Each read updates the same record, so that all its holders see the changes.
class MissionObjectiveBuildNode final : public ScriptNode {
  // Only passes the flow on. The record is filled when the Objective output is read, not here.
  void Trigger(Flow flow) { out_.Call(flow); }

  // Copies the inputs into the record as they are now. A changed input therefore reaches the
  // record's holders only when something reads this output again, as MissionBuildNode does each
  // time it collects its objectives.
  std::shared_ptr<MissionObjectiveModel> GetObjective() {
    record_->CurrentValue = current_value_.GetValue();
    record_->TargetValue = target_value_.GetValue();
    record_->ObjectiveName = name_.GetValue().Get();
    record_->ObjectiveDescription = description_.GetValue().Get();
    return record_;
  }

  ScriptOutput out_{this, "Out"};
  ScriptInput<&MissionObjectiveBuildNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<TextValue> name_{this, "Objective Name"};
  NameInput<&ColumnTypes::TextId> description_{this, "Objective Description"};
  ValueInput<int32_t> target_value_{this, "Objective Target Value"};
  ValueInput<int32_t> current_value_{this, "Objective Current Value"};
  ValueOutput<&MissionObjectiveBuildNode::GetObjective> objective_{this, "Objective"};
  // The pointer is const, so the node hands out one and the same record for its whole life; only
  // the contents change.
  const std::shared_ptr<MissionObjectiveModel> record_ = std::make_shared<MissionObjectiveModel>();
};

/// Each read or trigger updates the same record, so that all its holders see the changes.
class MissionBuildNode final : public ScriptNode {
  // Refreshes the record on every trigger but announces it only once: the exchange returns the old
  // flag, which is false the first time and true from then on. The refresh comes first, so that
  // the record is filled by the time the event goes out. There is no output port, so the flow ends
  // here.
  void Trigger(Flow) {
    GetMission();
    if (!std::exchange(is_built_, true)) SendSimEvent(EventId::ScriptMissionBuilt);
  }

  std::shared_ptr<MissionModel> GetMission() {
    record_->MissionName = name_.GetValue().Get();
    record_->MissionDescription = description_.GetValue().Get();
    record_->IsPrimaryMission = is_primary_.GetValue();
    // Reading the objective ports also makes the connected build nodes refresh their own records,
    // so one read of a mission updates the whole tree below it.
    record_->Objectives = ReadRecords(objectives_);
    // The record is reused, so the old ids have to go first. Otherwise a second read with the ids
    // A and B would leave A, B, A, B. Unlike missing objectives, empty ids are not filtered out.
    record_->RewardIds.clear();
    for (const auto& id : reward_ids_) record_->RewardIds.emplace_back(id.GetValue().Get());
    return record_;
  }

  ScriptInput<&MissionBuildNode::Trigger> trigger_{this, "Trigger"};
  NameInput<&ColumnTypes::TextId> name_{this, "Mission Name"};
  NameInput<&ColumnTypes::TextId> description_{this, "Mission Description"};
  ValueInput<bool> is_primary_{this, "Is Primary"};
  RecordInputs<MissionObjectiveModel> objectives_{this, "Objective ", 2};
  PortList<ValueInput<TextValue>> reward_ids_{this, "Reward ID ", 2, PortFamily::Secondary};
  ValueOutput<&MissionBuildNode::GetMission> mission_{this, "Mission Model"};
  const std::shared_ptr<MissionModel> record_ = std::make_shared<MissionModel>();
  bool is_built_ = false;
};

/// A mission's script must trigger this, since it closes the loading screen.
class MissionBeginNode final : public ScriptNode {
  // Collects the missions at the moment of the trigger, which refreshes those that come from build
  // nodes. The event is sent before the flow goes on, so the nodes behind Out run after the start
  // has been announced.
  void Trigger(Flow flow) {
    MissionBeginEventInfo info;
    info.Missions = ReadRecords(missions_);
    info.IsIntroAnimationSuppressed = suppress_sequence_.GetValue();
    info.IsIntroScreenSuppressed = suppress_screen_.GetValue();
    SendSimEvent(EventId::ScriptLevelStarted, info);
    out_.Call(flow);
  }

  ScriptInput<&MissionBeginNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<bool> suppress_sequence_{this, "Suppress Intro Sequence"};
  ValueInput<bool> suppress_screen_{this, "Suppress Intro Screen"};
  RecordInputs<MissionModel> missions_{this, "Mission Model ", 2};
  ScriptOutput out_{this, "Out"};
};

/// The ports shared by all nodes that end a battle.
class MissionEndNode : public ScriptNode {
 protected:
  RecordInputs<MissionModel> missions_{this, "Mission Model ", 2};
  ValueInput<bool> suppress_victory_{this, "Suppress Outro - Victory"};
  ValueInput<bool> suppress_defeat_{this, "Suppress Outro - Defeat"};
  ScriptOutput out_{this, "Out"};
};

class MissionCompleteNode final : public MissionEndNode {
  // One body serves both input ports. Victory reports TEAM_A as the winner and reads only the
  // victory flag; Defeat reports TEAM_B and reads only the defeat flag.
  template <bool is_victory>
  void Complete(Flow flow) {
    MissionCompleteEventInfo info;
    info.WinTeam = is_victory ? Constants::TEAM_A : Constants::TEAM_B;
    info.Missions = ReadRecords(missions_);
    info.SuppressEndSequence = (is_victory ? suppress_victory_ : suppress_defeat_).GetValue();
    info.SuppressEndScreen = suppress_screen_.GetValue();
    SendSimEvent(EventId::ScriptLevelCompleted, info);
    out_.Call(flow);
  }

  ScriptInput<&MissionCompleteNode::Complete<true>> victory_{this, "Victory"};
  ScriptInput<&MissionCompleteNode::Complete<false>> defeat_{this, "Defeat"};
  ValueInput<bool> suppress_screen_{this, "Suppress End Screen"};
};

// Ends a battle whose winner is an input instead of being fixed by the port that fires. For this
// reason it sends both suppress flags and leaves the choice to the receiver of the event. Only the
// authoritative simulation announces the result, while the flow continues in all simulations.
class MissionCompletePvpNode final : public MissionEndNode {
  void Trigger(Flow flow) {
    if (NetworkUtils::IsAuthoritativeSim()) {
      MissionCompleteEventInfo info;
      // The input holds a team tag as text, which has to be converted to the team value that the
      // event carries.
      info.WinTeam = CharacterUtils::GetTeamFromTag(winning_team_.GetValue().Get());
      info.Missions = ReadRecords(missions_);
      info.SuppressEndSequenceVictory = suppress_victory_.GetValue();
      info.SuppressEndSequenceDefeat = suppress_defeat_.GetValue();
      SendSimEvent(EventId::ScriptLevelCompleted, info);
    }
    out_.Call(flow);
  }

  ScriptInput<&MissionCompletePvpNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<TextValue> winning_team_{this, "Winning Team"};
};

/// Celebrates a victory before the battle is decided, so that a cinematic can follow. The
/// celebration ends when the next wipe that a script triggers is complete.
class ShowPreCinematicVictoryScreenNode final : public ScriptNode {
  // Builds a result with team A as the winner, starts the celebration and then the banner
  // sequence. The flow doesn't continue from here but from OnShown, which the sequence calls back.
  // OnWipeCompleted later removes the banner.
  void Trigger(Flow flow) {
    PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
    // Without a local player there is nothing to show, so the flow continues at once and the
    // script doesn't get stuck. This is an error only on a client.
    if (!player) {
      if (Service::GetSim().IsClient()) LogMissingPlayer();
      return on_complete_.Call(flow);
    }
    MissionCompleteEventInfo info;
    info.WinTeam = Constants::TEAM_A;
    player->GetBattleResultsTracker().ConstructBattleResult(info, false);
    GameService::Get().BattleManager->Celebrate();

    // OnShown takes no arguments, so the flow is kept here for it. It has to be stored before the
    // sequence is triggered, since the callback reads it.
    flow_ = flow;
    // A completed sequence can't be shown again: it has released its banner.
    using State = BattleEndCinematicSequence::BattleEndCinematicState;
    if (!sequence_ || sequence_->GetState() == State::Complete) {
      sequence_.emplace(VantorGameMode::ArenaPvE);
    }
    sequence_->Trigger(on_shown_.Get(), /*on_end_battle=*/{}, /*is_pre_cinematic=*/true);
    // Listening starts only now, so a wipe that was completed before the celebration can't end it.
    wipe_.Start(EventId::ScriptWipeCompleted);
  }

  // Tells two cases apart: the local character exists but has no manager, or there is no local
  // character at all, for which the message points to PvP as a likely cause.
  static void LogMissingPlayer() {
    Debug::LogError(GameService::GetView().LocalPlayerCharacter
                        ? "[ShowPreCinematicVictoryScreenNode] LocalPlayerManager is null!"
                        : "[ShowPreCinematicVictoryScreenNode] LocalPlayerCharacter is null! "
                          "Ensure this script is not PvP!");
  }

  void OnShown() { on_complete_.Call(flow_); }

  // Handles a single wipe: it stops listening first, so later wipes leave the sequence alone until
  // the next trigger. The sequence may be gone already, because OnCleanup resets it. The object
  // itself is kept here, and the next trigger checks its state to decide whether to replace it.
  void OnWipeCompleted(Object*) {
    wipe_.Stop();
    if (sequence_) sequence_->DestroyIfPreCinematic();
  }

  void OnCleanup() override { sequence_.reset(); }

  ScriptInput<&ShowPreCinematicVictoryScreenNode::Trigger> trigger_{this, "Trigger"};
  ScriptOutput on_complete_{this, "On Complete"};
  WeakCallback<&ShowPreCinematicVictoryScreenNode::OnShown> on_shown_{this};
  EventListener<&ShowPreCinematicVictoryScreenNode::OnWipeCompleted> wipe_{this};
  std::optional<BattleEndCinematicSequence> sequence_;
  Flow flow_;
};

// A missing list counts as an empty one: the selection is still made and the event still sent,
// both with no ids. The selection must come before the event, because the ids are moved into the
// event's payload.
void PreSelectSquad(const NameOf<SheetId::Characters, ListValue<TextValue>>& ids) {
  std::vector<std::string> uids;
  if (ids) {
    for (const TextValue& id : *ids) uids.emplace_back(id.Get());
  }
  PlayerMetaUtils::SelectCharacters(uids, false);
  SendClientEvent(EventId::CharactersPreSelected, Boxed(std::move(uids)));
}

// The port names stand in the order of the function's parameters. The action is limited to clients
// because it changes the local player's selection.
const NodeFunction kMissionActions[] = {
    NodeFunction("MissionPreSelectSquadNode", {"Pre-Selected Character Ids"}, PreSelectSquad)
        .ClientOnly(),
};

}  // namespace

// The names identify the node types, so their exact spelling matters: the two nodes that complete
// a mission are registered under "Actions.Missions", the other actions under "Actions.Mission".
// For the function table, the name of each entry takes the place of {0}.
void AddMissionFlowNodes(NodeTypes& types) {
  types.Add<BaseEventNode>("Vantor.Script.Nodes.Events.GameState.OnMapLoadedEventNode",
                           EventId::MapLoaded, "Map Loaded");
  types.Add<MissionObjectiveBuildNode>(
      "Vantor.Script.Nodes.Actions.Mission.MissionObjectiveBuildNode");
  types.Add<MissionBuildNode>("Vantor.Script.Nodes.Actions.Mission.MissionBuildNode");
  types.Add<MissionBeginNode>("Vantor.Script.Nodes.Actions.Mission.MissionBeginNode");
  types.Add<ShowPreCinematicVictoryScreenNode>(
      "Vantor.Script.Nodes.Actions.Mission.ShowPreCinematicVictoryScreenNode");
  types.AddFunctions("Vantor.Script.Nodes.Actions.Mission.{0}", kMissionActions);
  types.Add<MissionCompleteNode>("Vantor.Script.Nodes.Actions.Missions.MissionCompleteNode");
  types.Add<MissionCompletePvpNode>("Vantor.Script.Nodes.Actions.Missions.MissionCompletePvpNode");
}

}  // namespace Vantor
