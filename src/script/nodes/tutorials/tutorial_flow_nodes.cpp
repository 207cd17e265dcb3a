// Nodes that launch and complete tutorials, load the home screen or a mission, and pause battles.

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "battle/cinematics/pause_info.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "content/schema/sheet_id.h"
#include "core/logging/debug.h"
#include "core/states/state_machine.h"
#include "game/game_service.h"
#include "game/payloads/tutorial_payloads.h"
#include "match/battle_match_info.h"
#include "match/battle_settings.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "screens/home/home_menus_manager.h"
#include "screens/home/home_state.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/tutorials/open_screens.h"
#include "script/nodes/tutorials/tutorial_nodes.h"
#include "script/script_launcher.h"

namespace Vantor {
namespace {

using Texts = ListValue<TextValue>;

// The running script's name doubles as the ID of its tutorial, so that one needs no input. With
// ignores_current, only the additional IDs are completed.
void Complete(Script& script, const NameOf<&kScript, Texts>& additional_ids, bool ignores_current) {
  if (!ignores_current) PlayerMetaUtils::CompleteTutorial(script.GetName());
  if (!additional_ids) return;
  for (const TextValue& id : *additional_ids) {
    // An empty entry is logged and skipped, so the IDs after it are still completed.
    if (id.Get().empty()) {
      Debug::LogError("[CompleteTutorialNode] An invalid tutorialId was supplied.");
    } else {
      PlayerMetaUtils::CompleteTutorial(id.Get());
    }
  }
}

/// Has no output: the tutorial can't continue.
class ReportTutorialCriticalErrorNode final : public ScriptNode {
  void ReportCriticalError(Flow) {
    // Without a message nothing is logged here, but the tutorial is still reported as broken
    // below.
    if (const TextValue error = error_.GetValue(); !error.Get().empty()) {
      // The message is a format string: "{0} lamps are out" with 3 as "Object 1" becomes "3 lamps
      // are out".
      const std::string text = Format(error.Get(), object_.GetValue().ToText());
      Analytics::LogHandledException(Exception(text));
      Debug::LogError(text);
    }
    ReportBrokenTutorial(GetScript());
  }

  ScriptInput<&ReportTutorialCriticalErrorNode::ReportCriticalError> trigger_{this, "Trigger"};
  ValueInput<TextValue> error_{this, "Error Message"};
  ValueInput<AnyValue> object_{this, "Object 1"};
};

/// Throws, and so fails the node, if the start-up hasn't created the transitioner yet.
StateTransitioner& GetTransitioner() {
  if (StateTransitioner* found = GameService::Get().StateTransitioner.Get()) return *found;
  throw InvalidOperationException("The game has not started yet");
}

class LoadHomeScreenTutorialNode final : public ScriptNode {
  void Trigger(Flow flow) {
    // Kept because OnTransitionComplete gets no flow. It must be set first, since the shortcut
    // below calls that method directly.
    flow_ = flow;
    StateTransitioner& transitioner = GetTransitioner();
    const auto* state = Service::GetStateMachine()->GetCurrentState();
    // No second transition starts if the game is home or on its way there. In the latter case
    // "Out" fires before the home state is the current one.
    if (dynamic_cast<const HomeState*>(state) || transitioner.IsNextState<HomeState>()) {
      return OnTransitionComplete();
    }
    if (const auto& menus = GameService::Get().HomeMenusManager) menus->ClearDeepLink();
    transitioner.GoHome(on_complete_.Get());
  }
  void OnTransitionComplete() { out_.Call(flow_); }

  ScriptInput<&LoadHomeScreenTutorialNode::Trigger> trigger_{this, "Trigger"};
  ScriptOutput out_{this, "Out"};
  WeakCallback<&LoadHomeScreenTutorialNode::OnTransitionComplete> on_complete_{this};
  Flow flow_;
};

class LoadMissionTutorialNode final : public ScriptNode {
  // Listens for as long as the graph runs, not just after a trigger, because the battle ends long
  // after Trigger has returned.
  void OnGraphStarted() override { exits_.Start(EventId::BattleManagerReadyToExit); }
  void OnGraphStopped() override { exits_.Stop(); }

  // Writes the shared battle settings first and starts the transition last, so that the new battle
  // finds them complete. "Mission Began" then comes from the transition's callback and "Mission
  // Completed" from the event listener. A trigger during another transition fires neither by
  // itself.
  void Trigger(Flow flow) {
    flow_ = flow;
    StateTransitioner& transitioner = GetTransitioner();
    // The running transition may lead into a battle that uses the same settings.
    if (transitioner.IsTransitioning()) return;
    BattleSettings& settings = *GameService::Get().BattleSettings;
    // The settings outlive a single battle. Without this, characters of an earlier mission would
    // stay in the list, also when "Character Ids" is not given.
    settings.CampaignCharacters.clear();
    if (const Texts characters = character_ids_.GetValue()) {
      for (const TextValue& uid : *characters) settings.CampaignCharacters.emplace_back(uid.Get());
    }
    settings.IsEndTransitionSuppressed = no_exit_transition_.GetValue();
    transitioner.TransitionToState(BattleState::CreateForMission(mission_uid_.GetValue().Get()),
                                   on_began_.Get(), no_loading_screen_.GetValue());
  }
  void OnMissionBegan() { mission_began_.Call(flow_); }
  void OnReadyToExit(Object*) { mission_completed_.Call(flow_); }

  ScriptInput<&LoadMissionTutorialNode::Trigger> trigger_{this, "Trigger"};
  NameInput<SheetId::StoryMissions> mission_uid_{this, "Mission Uid"};
  NameInput<SheetId::Characters, Texts> character_ids_{this, "Character Ids"};
  ValueInput<bool> no_exit_transition_{this, "No Exit Transition"};
  ValueInput<bool> no_loading_screen_{this, "No Incoming Loading Screen"};
  ScriptOutput mission_completed_{this, "Mission Completed"};
  ScriptOutput mission_began_{this, "Mission Began"};
  EventListener<&LoadMissionTutorialNode::OnReadyToExit> exits_{this};
  WeakCallback<&LoadMissionTutorialNode::OnMissionBegan> on_began_{this};
  Flow flow_;
};

/// Unlocks the character if possible, then continues. First waits for blocking commands, since
/// their replies may change the account.
class TryUnlockCharacterNode final : public ScriptNode {
  void Trigger(Flow flow) {
    flow_ = flow;
    // The client may run the callback now or later, so "Out" is fired by Unlock and not here, with
    // the flow stored above.
    PlayerCommandUtils::GetClient().CallPotentiallyPostponedAction(unlock_.Get());
  }
  void Unlock() {
    // Read when the action runs and not at the trigger, so a postponed unlock uses the value of
    // that moment.
    const TextValue character = character_id_.GetValue();
    // A character that can't be unlocked is no error: the flow continues in the same way.
    if (PlayerMetaUtils::IsCharacterUnlockable(character.Get())) {
      PlayerMetaUtils::UnlockCharacter(character.Get());
    }
    out_.Call(flow_);
  }

  ScriptInput<&TryUnlockCharacterNode::Trigger> trigger_{this, "Trigger"};
  NameInput<SheetId::Characters> character_id_{this, "Character ID"};
  ScriptOutput out_{this, "Out"};
  WeakCallback<&TryUnlockCharacterNode::Unlock> unlock_{this};
  Flow flow_;
};

/// Runs another script unless its tutorial is completed. Ignores triggers until that script ends.
class TutorialLauncherNode : public ScriptNode {
 protected:
  /// Skips the script if `tutorial` is completed. `completes`: whether a success completes it.
  void Launch(Flow flow, std::string_view script_id, std::string_view tutorial, bool completes) {
    if (launcher_.IsBusy()) return;
    if (PlayerMetaUtils::HasCompletedTutorial(tutorial)) return skipped_.Call(flow);
    // The ID is copied into the lambda, since the view may point to text that is gone when the
    // script ends. The lambda also holds this, which is why OnCleanup stops the launcher.
    launcher_.Launch(script_id, [this, flow, completes, id = std::string(tutorial)](bool success) {
      Protect([&] {
        // Completes the tutorial before the output fires, so nodes behind "Completed" already find
        // it completed. A script that ends without success completes nothing and fires "Skipped",
        // just like one that was never started.
        if (success && completes) PlayerMetaUtils::CompleteTutorial(id);
        (success ? completed_ : skipped_).Call(flow);
      });
    });
  }

 private:
  void OnCleanup() override { launcher_.Stop(); }

  ScriptOutput completed_{this, "Completed"};
  ScriptOutput skipped_{this, "Skipped"};
  ScriptLauncher launcher_;
};

class TryLaunchTutorialNode final : public TutorialLauncherNode {
  void Trigger(Flow flow) {
    const TextValue id = tutorial_id_.GetValue();
    // The ID names both the script to run and the tutorial to complete. An empty one ends the flow
    // without any output.
    if (!id.Get().empty()) Launch(flow, id.Get(), id.Get(), true);
  }

  ScriptInput<&TryLaunchTutorialNode::Trigger> trigger_{this, "Trigger"};
  NameInput<&kScript> tutorial_id_{this, "Tutorial ID"};
};

/// Runs the script that resumes a tutorial, unless that tutorial is completed.
class TryResumeTutorialNode final : public TutorialLauncherNode {
  void Trigger(Flow flow) {
    const TextValue dependent = dependent_id_.GetValue();
    const TextValue resumed = resume_id_.GetValue();
    // An empty resume ID is accepted if the dependent tutorial is completed, because Launch then
    // returns before it uses the script ID. If it isn't completed, the same input is logged as an
    // error and no output fires.
    const bool is_over = PlayerMetaUtils::HasCompletedTutorial(dependent.Get());
    if (dependent.Get().empty() || (resumed.Get().empty() && !is_over)) {
      return Debug::LogErrorFormat(
          "[TryResumeTutorialNode] - No ID Supplied for {0} or ID is null.",
          dependent.Get().empty() ? "dependentTutorialId" : "resumeTutorialId");
    }
    // Here the two IDs differ: the resumed script runs, while the dependent tutorial decides
    // whether it may run and is the one completed after a success.
    Launch(flow, resumed.Get(), dependent.Get(), completes_dependent_.GetValue());
  }

  ScriptInput<&TryResumeTutorialNode::Trigger> trigger_{this, "Trigger"};
  NameInput<&kScript> resume_id_{this, "Resume Tutorial ID"};
  NameInput<&kScript> dependent_id_{this, "Dependent Tutorial ID"};
  ValueInput<bool> completes_dependent_{this, "Complete Dependent"};
};

/// Pauses entities while the player reads, until a `ResumeNode`. The camera, which outlives the
/// battle, resumes when the script is removed at the latest.
class PauseNode final : public ScriptNode {
  // Entities are first prepared in the record and then paused together. "One Entity" may be null:
  // with "All Entities" it is handed on as it is, otherwise a null means that no entity is paused.
  void Pause(Flow flow) {
    Entity* one = one_entity_.GetValue();
    if (all_entities_.GetValue()) {
      record_->PrepareAllForPause(one);
    } else if (one) {
      record_->PrepareEntityForPause(*one);
    }
    // A pause of the camera alone skips this block, so that no event claims that entities were
    // paused.
    if (all_entities_.GetValue() || one) {
      record_->PauseEntities();
      SendSimEvent(EventId::EntitiesPaused, Boxed(true));
    }
    // The node runs in both simulations, but only the client's one touches the camera.
    if (camera_.GetValue() && Service::GetSim().IsClient()) record_->PauseCamera();
    out_.Call(flow);
  }
  // Runs even if a ResumeNode has already resumed the camera or none was paused, so ResumeCamera
  // must bear repeated calls. Entities are not resumed here.
  void OnCleanup() override { record_->ResumeCamera(); }
  // Connects the pause with its ResumeNode, which gets this same record through "Pause Info".
  std::shared_ptr<PauseInfo> GetRecord() { return record_; }

  ScriptInput<&PauseNode::Pause> trigger_{this, "Trigger"};
  ValueInput<bool> all_entities_{this, "All Entities"};
  SelfInput one_entity_{this, "One Entity"};
  ValueInput<bool> camera_{this, "Camera"};
  ValueOutput<&PauseNode::GetRecord> record_output_{this, "Pause Info"};
  ScriptOutput out_{this, "Out"};
  // Made with the node, so the output holds a record even before the first trigger. Repeated
  // pauses of this node share it.
  const std::shared_ptr<PauseInfo> record_ = std::make_shared<PauseInfo>();
};

void Resume(const std::shared_ptr<PauseInfo>& record) {
  // Without a record nothing is resumed, and no event is sent either.
  if (!record) return;
  record->ResumeEntities();
  record->ResumeCamera();
  // Sent last, so observers are told only after entities and camera have been resumed. It is the
  // counterpart of the event with true from PauseNode.
  SendSimEvent(EventId::EntitiesPaused, Boxed(false));
}

/// The payload of `EventId::TutorialStepCompleted` from `SendGameEventNode`, for statistics.
std::shared_ptr<BITutorialLoggingEventInfo> GetLoggingCookie(const TextValue& event_name,
                                                             const TextValue& type, int32_t step,
                                                             const TextValue& step_name,
                                                             const TextValue& message) {
  // Each call makes a new payload, so one that was already sent is not changed by a later reading.
  auto info = std::make_shared<BITutorialLoggingEventInfo>();
  info->EventName = event_name.Get();
  info->Type = type.Get();
  info->StepNumber = step;
  info->StepName = step_name.Get();
  info->Message = message.Get();
  return info;
}

// The inputs are listed in the order of the function's parameters, and the last string names the
// output port.
const NodeFunction kTutorialQueries[] = {
    {"GetBILoggingEventCookie",
     {"Event Name", "Type", "Step Number", "Step Name", "Message"},
     GetLoggingCookie,
     "Cookie"},
};

const NodeFunction kTutorialActions[] = {
    {"CompleteTutorialNode", {"Additional IDs", "Ignore Current"}, Complete},
};

const NodeFunction kPauseActions[] = {
    {"ResumeNode", {"Pause Info"}, Resume},
};

}  // namespace

// Separate from AddTutorialFlowNodes because AddTutorialNodes calls it before it enters ForPlayer.
// Under ForPlayer, a server would pass the flow on without pausing anything.
void AddPauseNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.Tutorials.{0}", kPauseActions);
  types.Add<PauseNode>("Vantor.Script.Nodes.Actions.Tutorials.PauseNode");
}

void AddTutorialFlowNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.Tutorials.{0}", kTutorialActions);
  // This query is registered under Queries.Movement, although it builds a payload for statistics.
  // Scripts depend on registered names, so treat the path as fixed.
  types.AddFunctions("Vantor.Script.Nodes.Queries.Movement.{0}", kTutorialQueries);
  const std::string prefix = "Vantor.Script.Nodes.Actions.Tutorials.";
  types.Add<ReportTutorialCriticalErrorNode>(prefix + "ReportTutorialCriticalErrorNode");
  types.Add<LoadHomeScreenTutorialNode>(prefix + "LoadHomeScreenTutorialNode");
  types.Add<LoadMissionTutorialNode>(prefix + "LoadMissionTutorialNode");
  types.Add<TryUnlockCharacterNode>(prefix + "TryUnlockCharacterNode");
  types.Add<TryLaunchTutorialNode>(prefix + "TryLaunchTutorialNode");
  types.Add<TryResumeTutorialNode>(prefix + "TryResumeTutorialNode");
}

}  // namespace Vantor
