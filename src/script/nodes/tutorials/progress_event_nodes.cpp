// Nodes that wait for the player's progress, in the menus or at the backend.

#include "content/configs/pref_constants.h"
#include "content/schema/shared_names.h"
#include "content/schema/sheet_id.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"
#include "screens/tutorial/tutorial_manager.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/payload_event_nodes.h"
#include "script/nodes/tutorials/tutorial_nodes.h"

namespace Vantor {
namespace {

// Waits for the outcome of a change of the player's display name. It listens from the start of the
// graph, so a script needs Enable only after it has used Disable.
class OnNameChangedNode final : public ScriptNode {
  void OnGraphStarting() override { Listen(); }
  void OnGraphStopped() override { StopListening(); }
  void Enable(Flow) { Listen(); }
  void Disable(Flow) { StopListening(); }
  // The payload isn't used. As the event comes from outside any running flow, the output starts
  // with an empty one.
  void OnAccepted(Object*) { succeeded_.Call({}); }
  void OnRejected(Object*) { failed_.Call({}); }

  // The three listeners are started and stopped together. One that is added here must be added to
  // StopListening too, or it would go on listening after Disable.
  void Listen() {
    accepted_.Start(EventId::AccountDisplayNameChanged);
    rejected_.Start(EventId::AccountDisplayNameRejected);
    rejected_bad_word_.Start(EventId::AccountDisplayNameRejectedBadWord);
  }
  void StopListening() {
    accepted_.Stop();
    rejected_.Stop();
    rejected_bad_word_.Stop();
  }

  ScriptInput<&OnNameChangedNode::Enable> enable_{this, "Enable"};
  ScriptInput<&OnNameChangedNode::Disable> disable_{this, "Disable"};
  ScriptOutput succeeded_{this, "Succeeded"};
  ScriptOutput failed_{this, "Failed"};
  EventListener<&OnNameChangedNode::OnAccepted> accepted_{this};
  EventListener<&OnNameChangedNode::OnRejected> rejected_{this};
  // A second listener for the other kind of rejection. Both call OnRejected, so a script can't
  // tell a bad word from another reason.
  EventListener<&OnNameChangedNode::OnRejected> rejected_bad_word_{this};
};

/// Recovers from a tutorial that has got stuck: marks tutorials as completed, and buys items that
/// the player should have by then.
class OnTutorialCriticalFailureNode final : public ScriptNode {
  using Texts = ListValue<TextValue>;

  void OnGraphStarting() override { failures_.Start(EventId::TutorialCriticalFailureOccurred); }
  void OnGraphStopped() override { failures_.Stop(); }

  void OnFailure(Object* cookie) {
    // ReportBrokenTutorial sends the name of the failed script as a boxed string. A null payload
    // or one of another type gives null here, and the failure is then ignored.
    const auto* failed = dynamic_cast<const Boxed<std::string>*>(cookie);
    const Texts triggers = trigger_ids_.GetValue();
    const Texts completed = ids_to_complete_.GetValue();
    const auto& tutorials = GameService::Get().TutorialManager;
    // All of this is checked before anything is changed, so a missing input never leaves a
    // recovery half done. For the preference, only its presence counts: once the key exists,
    // recovery is off, whatever its value.
    if (!failed || !triggers || !completed || !tutorials ||
        Preferences::Has(PrefConstants::PREF_SHOULD_SKIP_ON_TUTORIAL_FAILURE)) {
      return;
    }
    // Each node handles only the scripts in its own trigger list: if "A" fails and the triggers
    // are "B" and "C", nothing happens here.
    const bool is_meant = std::ranges::any_of(
        *triggers, [&](const TextValue& id) { return id.Get() == failed->Value; });
    if (!is_meant) return;

    for (const TextValue& id : *completed) {
      // Empty entries in the list are passed over, so they don't reach the player's progress.
      if (!id.Get().empty()) PlayerMetaUtils::CompleteTutorial(id.Get());
    }
    std::vector<std::string> items;
    // Without an item list or a store there is nothing to buy, and `items` stays empty. Recover is
    // called all the same, after the tutorials have been marked as completed.
    if (const Texts bought = item_ids_.GetValue(); bought && !store_id_.GetValue().IsNull()) {
      for (const TextValue& item : *bought) items.emplace_back(item.Get());
    }
    tutorials->Recover(items, store_id_.GetValue().Get());
    // Stops the script that contains this node, which isn't necessarily the one that failed. It
    // comes last, when the inputs have been read and the recovery has been handed over.
    GetScript().Stop(true);
  }

  // Holds script names, as they are compared with the name that the failed script reports.
  NameInput<&kScript, Texts> trigger_ids_{this, "Trigger Tutorial Ids"};
  NameInput<&kScript, Texts> ids_to_complete_{this, "Tutorial Ids to Complete"};
  ValueInput<Texts> item_ids_{this, "Purchase Item Ids"};
  NameInput<SheetId::Stores> store_id_{this, "Store Id"};
  EventListener<&OnTutorialCriticalFailureNode::OnFailure> failures_{this};
};

// Describes a node that only waits for one event and then calls one output, so it needs no class
// of its own.
struct EventRow {
  const char* Name;
  EventId Event;
  const char* Output;
};
constexpr EventRow kEvents[] = {
    {"GameState.OnCampaignMissionCompletedEventNode", EventId::CampaignMissionRewardsApplied,
     "Mission Completed"},
    {"GameState.OnPvpMissionCompletedEventNode", EventId::ArenaBattleResultsRetrieved,
     "Mission Completed"},
    {"ServerCallbacks.OnAbilitySlotUpgradedNode",
     EventId::CharacterAbilitySlotUpgradeServerCommandCompleted, "Slot Upgraded"},
    {"ServerCallbacks.OnCharacterRankedUpNode", EventId::CharacterRankUpServerCommandCompleted,
     "Character Ranked Up"},
    {"ServerCallbacks.OnCharacterUnlockedNode", EventId::CharacterUnlockServerCommandCompleted,
     "Character Unlocked"},
    {"ServerCallbacks.OnDailyCrateOpenedNode", EventId::DailyCrateServerCommandCompleted,
     "Crate Opened"},
    {"ServerCallbacks.OnItemPurchasedNode", EventId::ItemPurchaseServerCommandCompleted,
     "Item Purchased"},
};

}  // namespace

void AddProgressEventNodes(NodeTypes& types) {
  for (const EventRow& row : kEvents) {
    // The row's name includes its group: "ServerCallbacks.OnItemPurchasedNode" becomes
    // "Vantor.Script.Nodes.Events.ServerCallbacks.OnItemPurchasedNode".
    types.Add<BaseEventNode>(Format("Vantor.Script.Nodes.Events.{0}", row.Name), row.Event,
                             row.Output);
  }
  types.Add<OnNameChangedNode>("Vantor.Script.Nodes.Events.ServerCallbacks.OnNameChangedNode");
  types.Add<OnTutorialCriticalFailureNode>(
      "Vantor.Script.Nodes.Events.GameState.OnTutorialCriticalFailureNode");
  // The last argument selects the kind of name that the expected ID is: the two screen events use
  // kTemplate, and the button event uses kButton.
  types.Add<OnExpectedIdBaseEventNode>("Vantor.Script.Nodes.Events.UI.OnScreenOpenedEventNode",
                                       EventId::UIScreenOpenedTutorial, "Opened", "",
                                       "Expected Screen ID", &kTemplate);
  types.Add<OnExpectedIdBaseEventNode>("Vantor.Script.Nodes.Events.UI.OnScreenClosedEventNode",
                                       EventId::UIScreenClosedTutorial, "Closed", "Asset Name",
                                       "Expected Screen ID", &kTemplate);
  types.Add<OnExpectedIdBaseEventNode>("Vantor.Script.Nodes.Events.UI.OnButtonPressedEventNode",
                                       EventId::ButtonPressed, "Pressed", "Button Name",
                                       "Expected Button ID", &kButton);
  // The event's payload is read as an int32_t, so whoever sends CharacterSelectionChanged must use
  // that type.
  types.Add<BaseEventWithCookieNode<int32_t>>(
      "Vantor.Script.Nodes.Events.UI.OnCharacterSelectionChangedEventNode",
      EventId::CharacterSelectionChanged, "Changed", "Num Characters");
}

}  // namespace Vantor
