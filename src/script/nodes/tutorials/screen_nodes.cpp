// Nodes that close screens, and show popups, messages and the spinner.

#include "content/schema/shared_names.h"
#include "core/logging/debug.h"
#include "device/feature_utils.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/hub/main_menu_screen.h"
#include "screens/tutorial/tutorial_overlays.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/tutorials/open_screens.h"
#include "script/nodes/tutorials/tutorial_nodes.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

// If caches_if_possible is set, it overrides destroy: a device that can cache UI keeps the closed
// screen, any other destroys it.
void CloseScreen(const NameOf<&kScreen>& name, bool destroy, bool caches_if_possible) {
  if (caches_if_possible) destroy = !FeatureUtils::CanCacheUI();
  const Ref<IScreen> screen = FindOpenScreen(name.Get());
  // A known screen that isn't open passes this check, and the manager then gets a null screen.
  // Only a name that is neither open nor known throws, which catches misspelled names in scripts.
  if (!screen && !IsScreen(name.Get())) {
    throw ArgumentException(Format("No screen is called {0}", name.Get()));
  }
  Service::GetScreenManager().CloseScreen(screen, destroy);
}

class ShowDeviceHoldPopupNode final : public ScriptNode {
  void Show(Flow flow) {
    const auto popup = CreateScreen<DeviceHoldTutorialPopupScreen>();
    popup->ShouldDestroyOnClose = true;
    // Captures the callback object and not this, since the popup stays open after Show has
    // returned. The modal result is dropped, so "On Closed" fires whichever way the player
    // answers.
    popup->OnModalResult = [closed = on_closed_callback_.Get()](bool) { closed(); };
    popup->Open(ScreenMode::Popup);
    // Continues at once, while the popup is still open.
    out_.Call(flow);
  }
  void OnClosed() { on_closed_.Call({}); }

  ScriptInput<&ShowDeviceHoldPopupNode::Show> trigger_{this, "Trigger"};
  ScriptOutput out_{this, "Out"};
  ScriptOutput on_closed_{this, "On Closed"};
  WeakCallback<&ShowDeviceHoldPopupNode::OnClosed> on_closed_callback_{this};
};

class ShowFlyoverTextNode final : public ScriptNode {
  void Show(Flow flow) {
    const TextValue id = message_id_.GetValue();
    // An empty ID shows no message, but the flow still continues.
    if (!id.Get().empty()) FlyoverTextScreen::ShowMessage(Service::GetLang().Get(id.Get()));
    out_.Call(flow);
  }

  ScriptInput<&ShowFlyoverTextNode::Show> show_{this, "Show"};
  NameInput<&ColumnTypes::TextId> message_id_{this, "Message String ID"};
  ScriptOutput out_{this, "Out"};
};

/// Each "Show" needs a "Hide", of this node or another.
class ShowHideSpinnerNode final : public ScriptNode {
  void Show(Flow flow) {
    // Calls nest: after two shows, the first hide leaves the input off and the second turns it on
    // again.
    UIUtils::DisableUiInput();
    out_.Call(flow);
  }
  void Hide(Flow flow) {
    UIUtils::EnableUiInput();
    out_.Call(flow);
  }

  ScriptInput<&ShowHideSpinnerNode::Show> show_{this, "Show Spinner"};
  ScriptInput<&ShowHideSpinnerNode::Hide> hide_{this, "Hide Spinner"};
  ScriptOutput out_{this, "Out"};
};

void ShowPlayerNamePopup() {
  if (const auto hub = Service::GetScreenManager().GetScreen<MainMenuScreen>()) {
    return hub->ShowAccountDetailsPopup();
  }
  // Reached only without a main menu screen, which is worth a warning but no exception.
  Debug::LogWarning(
      "[ShowPlayerNamePopupNode] Player name popup can only be displayed from main menu!");
}

// The port names follow the order of the function's parameters, so change both together. The first
// string fills the {0] in AddScreenNodes.
const NodeFunction kScreenActions[] = {
    {"CloseUIScreenNode", {"Screen", "Destroy", "Cache if Possible"}, CloseScreen},
    {"Custom.Screens.ShowPlayerNamePopupNode", {}, ShowPlayerNamePopup},
};

}  // namespace

void AddScreenNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.UI.{0}", kScreenActions);
  types.Add<ShowDeviceHoldPopupNode>(
      "Vantor.Script.Nodes.Actions.UI.Custom.Screens.ShowDeviceHoldPopupNode");
  types.Add<ShowFlyoverTextNode>("Vantor.Script.Nodes.Actions.UI.ShowFlyoverTextNode");
  types.Add<ShowHideSpinnerNode>("Vantor.Script.Nodes.Actions.UI.ShowHideSpinnerNode");
}

}  // namespace Vantor
