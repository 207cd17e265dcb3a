// Nodes that point at elements of screens, and decide which of them can be used. Most only send an
// event, which buttons and overlays obey.

#include "camera_input/camera_manager.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/payloads/tutorial_payloads.h"
#include "platform/math/numbers.h"
#include "platform/scenes/scene_object.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/tutorials/open_screens.h"
#include "script/nodes/tutorials/tutorial_nodes.h"
#include "ui/framework/element_factory.h"
#include "ui/framework/list_box.h"

namespace Vantor {
namespace {

/// `part`: the child's name or its index.
Ref<SceneObject> FindChild(const Ref<SceneObject>& parent, std::string_view part) {
  int32_t index = 0;
  // A part that parses as a number is always taken as an index, and there is no fallback to names.
  // "2" gives the third child, "-1" or an index past the end gives null, and a child named "2"
  // can't be reached by that name.
  if (Numbers::ParseInt32(part, index) == Numbers::ParseResult::Ok) {
    return index >= 0 && index < parent->GetChildCount() ? parent->GetChild(index) : nullptr;
  }
  // Looks at direct children only, and the first one wins if several share the name.
  for (int i = 0; i < parent->GetChildCount(); i++) {
    if (parent->GetChild(i)->GetName() == part) return parent->GetChild(i);
  }
  return nullptr;
}

using ElementId = NameOf<SheetId::UIElements>;

/// Finds an element's object by its path in the sheet; null if it doesn't exist now.
Ref<SceneObject> FindObject(const ElementId& id) {
  const auto path =
      Service::GetContentDatabase().GetStringArray(id.Get(), UIElementsColumnId::ElementPath);
  // A row without a path gives null quietly; only a path that leads nowhere is worth the warning
  // below.
  if (path.empty()) return nullptr;
  // The path starts at the canvas of the UI camera that is active now, so the same id can succeed
  // or fail depending on which camera that is.
  Ref<SceneObject> found =
      GameService::Get().CameraManager->GetActiveUICamera().GetCanvasTransform();
  // Each part is looked up below the object found for the part before it. The loop ends at the
  // first part that is missing, which also keeps FindChild from getting a null parent.
  for (size_t i = 0; found && i < path.size(); i++) found = FindChild(found, path[i]);
  if (found) return found;
  std::string whole;
  // Puts a slash before every part but the first, so the parts "Panel", "1", "Play" are logged as
  // "Panel/1/Play".
  for (const std::string_view part : path) whole.append(whole.empty() ? "" : "/").append(part);
  Debug::LogWarningFormat("Unable to find element path {0}", whole);
  return nullptr;
}

/// `given` or, if that is null, the element at the path of `id`.
Ref<IElement> FindElement(const ElementId& id, const Ref<IElement>& given) {
  // A given element wins, and then the id isn't looked up at all, so a wrong id causes no warning.
  if (given) return given;
  const Ref<SceneObject> object = FindObject(id);
  if (!object) return nullptr;
  return &Service::GetScreenManager().GetElementFactory().CreateElementSlowly(object);
}

// A scale of zero or less counts as not set and becomes 1, while 0.5 stays 0.5. The sender must
// have checked that the element exists.
void ShowPulse(const IElement& element, float scale) {
  SendClientEvent(EventId::TutorialPulseShown, PulseEventInfo(&element, scale > 0 ? scale : 1));
}

void ShowSpotlight(const IElement& element, const TextValue& size) {
  SendClientEvent(EventId::TutorialOverlaySpotlightShown,
                  UISpotlightEventInfo(&element, std::string(size.Get())));
}

// Hiding sends an event that names no element, so it works even if the element can no longer be
// found. Showing needs one, and sends nothing without it. Pulse and Spotlight follow the same
// pattern.
void Bracket(const ElementId& id, Ref<IElement> given, bool is_shown) {
  const Ref<IElement> element = FindElement(id, given);
  if (!is_shown) return SendClientEvent(EventId::TutorialBracketHidden);
  if (element) SendClientEvent(EventId::TutorialBracketShown, *element);
}

// Sets the element itself before its children, and passes the recursion on to every depth. Null
// elements are skipped, so callers may hand over the result of a failed search.
void Enable(const Ref<IElement>& element, bool is_enabled, bool recurse) {
  if (!element) return;
  element->SetEnabled(is_enabled);
  if (!recurse) return;
  for (const Ref<IElement>& child : element->GetChildElements()) Enable(child, is_enabled, true);
}

// An element that is no button is ignored without a message, unlike in MultiHighlightNode, which
// warns about it.
void Highlight(const ElementId& id, Ref<IElement> given, bool is_highlighted) {
  if (const auto button = As<IButton>(FindElement(id, given))) {
    button->ToggleHighlight(is_highlighted);
  }
}

void Pulse(const ElementId& id, Ref<IElement> given, bool is_shown, float scale) {
  const Ref<IElement> element = FindElement(id, given);
  if (!is_shown) return SendClientEvent(EventId::TutorialPulseHidden);
  if (element) ShowPulse(*element, scale);
}

void Spotlight(const ElementId& id, Ref<IElement> given, bool is_shown, const TextValue& size) {
  const Ref<IElement> element = FindElement(id, given);
  if (!is_shown) return SendClientEvent(EventId::TutorialOverlaySpotlightHidden);
  if (element) ShowSpotlight(*element, size);
}

// The next two functions ignore the `IElement`: they need a scene object, which only `id` finds.

void ToggleFinger(const ElementId& id, Ref<IElement>, bool is_shown, bool swipes_left,
                  bool swipes_right) {
  if (!is_shown) return SendClientEvent(EventId::TutorialFingerHidden);
  const Ref<SceneObject> target = FindObject(id);
  // The finger events are sent even if no target was found, but then without a payload.
  const auto send = [&](EventId event) {
    target ? SendClientEvent(event, *target) : SendClientEvent(event);
  };
  // The finger is shown before a swipe is triggered. At most one swipe follows: if both directions
  // are set, left wins.
  send(EventId::TutorialFingerShown);
  if (swipes_left) return send(EventId::TutorialFingerSwipeLeftTriggered);
  if (swipes_right) send(EventId::TutorialFingerSwipeRightTriggered);
}

// Switching off uses the same event with a null object instead of an event of its own. The target
// must be found in both cases, or nothing is sent.
void ToggleSpotlight(const ElementId& id, Ref<IElement>, bool is_shown, bool loop, float speed) {
  const Ref<SceneObject> target = FindObject(id);
  if (!target) return;
  SendClientEvent(EventId::TutorialUISpotlightToggled,
                  SpotlightEventInfo(is_shown ? target : nullptr, loop, speed));
}

void ScrollTo(int32_t spot, const TextValue& name, Ref<IListBox> list) {
  if (!list) {
    return Debug::LogError("[ListBoxScrollToSpotNode] - Invalid or null List Box value passed in!");
  }
  // A name takes precedence over the index: with spot 3 and the name "Daily", the list scrolls to
  // "Daily" and the 3 is ignored.
  name.Get().empty() ? list->ScrollToItemAt(spot) : list->ScrollToItemByName(name.Get());
}

// A null button is passed on rather than rejected, because MultiHighlightNode sends null when it
// is disabled. The script's name goes along to tell who asked.
void Isolate(Script& script, Ref<IElement> button) {
  SendClientEvent(EventId::TutorialButtonIsolated,
                  ButtonIsolationEventInfo(script.GetName(), button));
}

void DisableAll(Script& script, const TextValue& function, bool affects_scrollers) {
  // Only the exact text "Disable" disables; any other text, an empty one included, enables the
  // buttons again.
  const bool is_disabled = function.Get() == "Disable";
  SendClientEvent(EventId::TutorialButtonsDisabled,
                  ButtonsDisabledEventInfo(script.GetName(), is_disabled));
  if (!affects_scrollers) return;
  // Buttons get one event with a flag, but scrollers have a separate event for each direction.
  SendClientEvent(is_disabled ? EventId::TutorialScrollersDisabled
                              : EventId::TutorialScrollersEnabled);
}

/// Combines several ways to point at an element.
class MultiHighlightNode final : public ScriptNode {
  // Without an element the flow ends here, as Out isn't called. A failed highlight is milder: it
  // only logs, and the flow goes on.
  void Enable(Flow flow) {
    const Ref<IElement> element = element_.GetValue();
    if (!element) {
      return Debug::LogError("[MultiHighlightNode] - UI Element must not be null!");
    }
    if (pulse_.GetValue()) ShowPulse(*element, pulse_scale_.GetValue());
    if (isolate_.GetValue()) Isolate(GetScript(), element);
    if (bracket_.GetValue()) SendClientEvent(EventId::TutorialBracketShown, *element);
    if (highlight_.GetValue()) Highlight(element, true);
    if (spotlight_.GetValue()) ShowSpotlight(*element, size_.GetValue());
    out_.Call(flow);
  }

  // Reads the options again rather than remembering what Enable did, so it takes back just the
  // ones that are set at this moment. It doesn't demand an element up front, since only the
  // highlight needs one; the others are ended by events without an element.
  void Disable(Flow flow) {
    if (pulse_.GetValue()) SendClientEvent(EventId::TutorialPulseHidden);
    if (isolate_.GetValue()) Isolate(GetScript(), nullptr);
    if (bracket_.GetValue()) SendClientEvent(EventId::TutorialBracketHidden);
    if (highlight_.GetValue()) Highlight(element_.GetValue(), false);
    if (spotlight_.GetValue()) SendClientEvent(EventId::TutorialOverlaySpotlightHidden);
    out_.Call(flow);
  }

  // Hides the free function of the same name within this class. Enable has already turned null
  // away, so the null error can only arise from Disable, whose flow still continues to Out.
  static void Highlight(const Ref<IElement>& element, bool is_highlighted) {
    if (!element) {
      return Debug::LogError(
          "[MultiHighlightNode] - UI Element must not be null to disable highlight!");
    }
    const Ref<IButton> button = As<IButton>(element);
    if (button) return button->ToggleHighlight(is_highlighted);
    Debug::LogWarning("[MultiHighlightNode] - UI Element must be a Button to be highlighted");
  }

  ScriptInput<&MultiHighlightNode::Enable> enable_{this, "Enable"};
  ScriptInput<&MultiHighlightNode::Disable> disable_{this, "Disable"};
  ValueInput<Ref<IElement>> element_{this, "UI Element"};
  ValueInput<bool> isolate_{this, "Isolate"};
  ValueInput<bool> bracket_{this, "Bracket"};
  ValueInput<bool> highlight_{this, "Highlight"};
  ValueInput<bool> pulse_{this, "Pulse"};
  ValueInput<float> pulse_scale_{this, "Pulse Scale"};
  ValueInput<bool> spotlight_{this, "Spotlight"};
  ValueInput<TextValue> size_{this, "Spotlight Size"};
  ScriptOutput out_{this, "Out"};
};

/// Replaces a button's click handler, and restores it when the script is removed at the latest.
class TutorialOverrideButtonNode final : public ScriptNode {
  void Override(Flow flow) {
    const bool is_for_player = Service::GetSim().IsClient();
    // When the simulation isn't a client's, the button stays null without an error, and the flow
    // merely passes through to Overridden.
    const Ref<IButton> button = is_for_player ? As<IButton>(button_.GetValue()) : nullptr;
    if (!button && is_for_player) {
      Debug::LogError("[TutorialOverrideButtonNode.OverrideButton] No value for Button passed in!");
    } else if (button && !overridden_) {
      // Done only if no button is overridden yet. A second Override would otherwise cache this
      // node's own callback as the original handler, and the real one would be lost.
      overridden_ = button;
      // Installs the callback and keeps the handler it replaces in one step.
      cached_on_click_ = std::exchange(button->OnClick, on_pressed_callback_.Get());
    }
    on_overridden_.Call(flow);
  }
  void Restore(Flow flow) {
    GiveBack();
    on_restored_.Call(flow);
  }
  // The click comes from the button and not from a running flow, so it starts with a fresh, empty
  // one.
  void OnButtonOverrideClicked() { on_pressed_.Call({}); }
  void OnCleanup() override { GiveBack(); }
  // Can be called any number of times: both fields are cleared, so a cleanup after Restore changes
  // nothing, and Override can be used again afterwards. Without the call at cleanup, the button
  // would keep this node's callback after the script is gone.
  void GiveBack() {
    if (overridden_) overridden_->OnClick = std::exchange(cached_on_click_, nullptr);
    overridden_ = nullptr;
  }

  ScriptInput<&TutorialOverrideButtonNode::Override> override_{this, "Override"};
  ScriptInput<&TutorialOverrideButtonNode::Restore> restore_{this, "Restore"};
  ValueInput<Ref<IElement>> button_{this, "Button"};
  ScriptOutput on_pressed_{this, "On Pressed"};
  ScriptOutput on_overridden_{this, "Overridden"};
  ScriptOutput on_restored_{this, "Restored"};
  WeakCallback<&TutorialOverrideButtonNode::OnButtonOverrideClicked> on_pressed_callback_{this};
  // Set exactly while a button carries this node's callback, which makes it the guard for both
  // Override and GiveBack.
  Ref<IButton> overridden_;
  // May be empty even during an override, if the button had no handler. For that reason
  // overridden_, and not this field, tells whether there is something to restore.
  std::function<void()> cached_on_click_;
};

constexpr const char* kId = "Element ID";
constexpr const char* kElement = "UI Element (Optional)";

// The labels stand in the order of each function's parameters. A leading Script& gets no label:
// Isolate takes two parameters but lists only "Button".
const NodeFunction kElementActions[] = {
    {"BracketUIElementNode", {kId, kElement, "Bracket"}, Bracket},
    {"EnableUIElementNode",
     {kId, kElement, "Enable", "Recurse"},
     [](const ElementId& id, Ref<IElement> given, bool is_enabled, bool recurse) {
       // The search happens once, out here, so that Enable can call itself with plain child
       // elements.
       Enable(FindElement(id, given), is_enabled, recurse);
     }},
    {"HighlightUIElementNode", {kId, kElement, "Highlight"}, Highlight},
    {"PulseUIElementNode", {kId, kElement, "Pulse", "Scale"}, Pulse},
    {"SpotlightUIElementNode", {kId, kElement, "Spotlight", "Size Setting"}, Spotlight},
    {"TutorialToggleFingerNode",
     {kId, kElement, "Toggle Finger", "Finger Swipe Left", "Finger Swipe Right"},
     ToggleFinger},
    {"TutorialToggleSpotlightNode",
     {kId, kElement, "Toggle Spotlight", "Loop", "Speed Multiplier"},
     ToggleSpotlight},
    {"ListBoxScrollToSpotNode", {"Spot", "Spot Name (Optional)", "List Box"}, ScrollTo},
    {"HideUIElementNode",
     {"UI Element", "Function"},
     [](Ref<IElement> element, const TextValue& function) {
       // Only the exact text "Show" makes the element visible; any other text hides it.
       if (element) element->SetVisible(function.Get() == "Show");
     }},
    {"TutorialIsolateButtonNode", {"Button"}, Isolate},
    {"TutorialDisableAllButtonsNode", {"Function", "Affect Scrollers"}, DisableAll},
    {"TutorialToggleAimAreaNode",
     {"Toggle Aim Area"},
     [](bool is_shown) { SendClientEvent(EventId::TutorialAimAreaShown, Boxed(is_shown)); }},
};

}  // namespace

void AddElementActionNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.UI.{0}", kElementActions);
  // Registered as a class of its own, since a row of the table describes a single function, while
  // this node has two script inputs that share their values.
  types.Add<MultiHighlightNode>("Vantor.Script.Nodes.Actions.UI.MultiHighlightNode");
}

void AddOverrideButtonNode(NodeTypes& types) {
  types.Add<TutorialOverrideButtonNode>(
      "Vantor.Script.Nodes.Actions.UI.TutorialOverrideButtonNode");
}

}  // namespace Vantor
