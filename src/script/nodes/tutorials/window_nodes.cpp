// Nodes that show texts to the player. Each opens a window and continues at once. The window closes
// when its script is removed at the latest.

#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "camera_input/wipe_camera.h"
#include "content/schema/shared_names.h"
#include "content/schema/sheet_id.h"
#include "game/game_service.h"
#include "screens/base/cinematic_screens.h"
#include "screens/base/dialog_screens.h"
#include "screens/base/screen_pool_manager.h"
#include "screens/tutorial/narrative_screens.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/tutorials/open_screens.h"
#include "script/nodes/tutorials/tutorial_nodes.h"

namespace Vantor {
namespace {

// Derives the text ID of a speaker's name from the graphic: "charRook" gives "name_charRook".
std::string GetNameId(const TextValue& graphic) { return Format("name_{0}", graphic.Get()); }

/// What "Window" ports carry. `Hide` closes the window of the node, if it is open.
class OpenWindow final : public EngineObject {
 public:
  explicit OpenWindow(std::function<void()> hide) : Hide(std::move(hide)) {}
  std::function<void()> Hide;
};

/// A node with at most one open window: each trigger first closes the previous window.
class ShowWindowBaseNode : public ScriptNode {
 protected:
  /// Opens the window, and returns a function that closes it.
  virtual std::function<void()> Open() = 0;
  /// Called after `Open`: a closed window can't animate. If this throws, the window is closed.
  virtual void Fill() {}

  void HideWindow() {
    // Empties close_ before the call, so a second or nested HideWindow finds nothing to close.
    if (const auto close = std::exchange(close_, nullptr)) close();
  }

 private:
  void Trigger(Flow flow) {
    // The Open methods use the pools without a check, so this one guards them all. Without the
    // pools no window appears, but the flow continues.
    if (GameService::Get().ScreenPoolManager) {
      HideWindow();
      // Stored before Fill runs, so that the handler below can close a window whose contents fail.
      close_ = Open();
      try {
        Fill();
      } catch (const std::exception&) {
        HideWindow();
        // Passed on after the window is closed, so the failure still reaches the caller and "Out"
        // doesn't fire.
        throw;
      }
    }
    out_.Call(flow);
  }
  void OnCleanup() override { HideWindow(); }
  // Points to a member that stays the same for the node's whole life. A "Window" read before a
  // later trigger therefore closes the window that is open now, not the one from back then.
  Ref<OpenWindow> GetWindow() { return &window_; }

  std::function<void()> close_;
  OpenWindow window_{[this] { HideWindow(); }};
  ScriptInput<&ShowWindowBaseNode::Trigger> trigger_{this, "Trigger"};
  ValueOutput<&ShowWindowBaseNode::GetWindow> window_output_{this, "Window"};
  ScriptOutput out_{this, "Out"};
};

/// Makes a function that closes a dialog, after its exit animation if it has one, and returns the
/// dialog to its pool. The dialog may outlive the node that has opened it.
template <class Screen>
std::function<void()> MakeCloser(const Ref<Screen>& screen,
                                 ScreenPool<Screen> ScreenPoolManager::*pool) {
  return [screen, pool] {
    if (!screen) return;
    const auto close = [screen, pool] {
      const auto& pools = GameService::Get().ScreenPoolManager;
      // Checked a second time because the exit animation runs in between: the screen or the pools
      // may be gone when it ends.
      if (!screen || !pools) return;
      // Closes the screen before the pool gets it back, so that the next user doesn't receive an
      // open one.
      screen->Close(false);
      ((*pools).*pool).ReturnToPool(screen);
      // Announces the closing by asset name, which OnScreenClosedEventNode compares with its
      // expected screen ID.
      SendClientEvent(EventId::UIScreenClosedTutorial, Boxed(std::string(screen->GetAssetName())));
    };
    // Decided at compile time by the screen's type. Dialogs of other types close within this call.
    if constexpr (std::derived_from<Screen, GameDialogScreen>) {
      screen->AnimateOut(close);
    } else {
      close();
    }
  };
}

/// A speech box that can react to taps.
template <class Screen, ScreenPool<Screen> ScreenPoolManager::*pool>
class SpeechNode : public ShowWindowBaseNode, private IInputObserver {
 protected:
  /// The layers in which taps count.
  virtual std::vector<InputLayer> GetTapLayers() = 0;
  // Runs after a tap that counts, just before "User Tapped" fires.
  virtual void AfterTap() {}

  void StopObserving() { observers_.clear(); }
  Screen& GetDialog() const { return *dialog_; }

  NameInput<&ColumnTypes::TextId> body_id_{this, "Body String ID"};
  NameInput<&kSprite> graphic_id_{this, "Graphic ID"};
  ValueInput<Vector3> position_{this, "Screen Position"};
  ValueInput<Vector3> size_{this, "Screen Size"};

 private:
  static ScreenPool<Screen>& GetPool() { return (*GameService::Get().ScreenPoolManager).*pool; }

  // Borrows a dialog only to cache the name and body texts, and returns it without opening it.
  // Open takes its own dialog from the pool later.
  void Preload() override {
    if (!GameService::Get().ScreenPoolManager) return;
    const Ref<Screen> dialog = GetPool().GetFromPool();
    dialog->CacheText(GetNameId(graphic_id_.GetValue()), body_id_.GetValue().Get());
    GetPool().ReturnToPool(dialog);
  }

  std::function<void()> Open() override {
    dialog_ = GetPool().GetFromPool();
    dialog_->Open(dialog_->GetDisplayMode());
    // Registers once for each layer. An empty list means that taps are not observed, and "User
    // Tapped" can't fire.
    for (const InputLayer layer : GetTapLayers()) {
      observers_.push_back(Service::GetUserInput().RegisterObserver(this, layer));
    }
    // Ends the observation right away and not after the exit animation, so a box that is fading
    // out no longer reacts to taps. The inner closer holds its own reference to the dialog.
    return [this, close = MakeCloser(dialog_, pool)] {
      StopObserving();
      close();
    };
  }

  // The box itself stays open until the cleanup, but a stopped graph must not get any more taps.
  void OnGraphStopped() override { StopObserving(); }

  EatResponse OnPress(const TouchInfo&) override {
    // Checked at the press, since the dialog in front may be closed by the time of the tap.
    answers_question_ = dialog_ && dialog_->IsCovered();
    // Never consumes the touch, here or in OnTap, so the box doesn't keep it from whatever else
    // handles input.
    return EatResponse::NotEaten;
  }
  EatResponse OnTap(Entity*, Vector2) override {
    // A tap doesn't count if its press was meant for a dialog in front, or came before the player
    // could have noticed the text.
    if (answers_question_ || (dialog_ && !dialog_->WasNoticedAtTouch())) {
      return EatResponse::NotEaten;
    }
    Protect([this] {
      // Comes before the output on purpose: nodes behind "User Tapped" may trigger this node
      // again, and observers registered by then must not be cleared.
      AfterTap();
      user_tapped_.Call({});
    });
    return EatResponse::NotEaten;
  }

  ScriptOutput user_tapped_{this, "User Tapped"};
  Ref<Screen> dialog_;
  /// Whether the last press was meant for a dialog in front of the speech box.
  bool answers_question_ = false;
  // Holds the registrations with the user input. Clearing the list ends them.
  std::vector<Subscription> observers_;
};

class ShowDialogWindowNode final
    : public SpeechNode<GameDialogScreen, &ScreenPoolManager::GameDialogScreenPool> {
  void Fill() override {
    const Vector3 position = position_.GetValue();
    // Position and size are Vector3 ports, but only X and Y are used.
    const Vector3 size = size_.GetValue();
    GetDialog().SetParams(
        tap_to_continue_.GetValue(), GetNameId(graphic_id_.GetValue()), body_id_.GetValue().Get(),
        graphic_id_.GetValue().Get(),
        {relative_element_.GetValue(), {position.X, position.Y}, {size.X, size.Y}});
  }
  std::vector<InputLayer> GetTapLayers() override {
    // Without "Tap To Continue" no layer is observed, so the box stays until something hides it.
    if (!tap_to_continue_.GetValue()) return {};
    return {InputLayer::UIElements, InputLayer::WorldObjects};
  }
  /// Only the first tap counts.
  void AfterTap() override { StopObserving(); }

  ValueInput<bool> tap_to_continue_{this, "Tap To Continue"};
  ValueInput<Ref<IElement>> relative_element_{this, "Position Relative To"};
};

class DisplayNarrativeDialogNode final
    : public SpeechNode<NarrativeDialogScreen, &ScreenPoolManager::NarrativeDialogScreenPool> {
  void Fill() override {
    const Vector3 position = position_.GetValue();
    const Vector3 size = size_.GetValue();
    // The fixed false and nullptr stand where ShowDialogWindowNode passes "Tap To Continue" and
    // "Position Relative To", which this node doesn't offer. Taps are observed nevertheless, and
    // since AfterTap isn't overridden, "User Tapped" can fire more than once.
    GetDialog().SetParams(false, GetNameId(graphic_id_.GetValue()), body_id_.GetValue().Get(),
                          graphic_id_.GetValue().Get(),
                          {nullptr, {position.X, position.Y}, {size.X, size.Y}});
  }
  /// Not `WorldObjects`, so that aiming doesn't count as a tap.
  std::vector<InputLayer> GetTapLayers() override { return {InputLayer::UIElements}; }
};

class ShowConfirmationWindowNode final : public ShowWindowBaseNode {
  std::function<void()> Open() override {
    constexpr auto kPool = &ScreenPoolManager::GenericDialogScreenPool;
    dialog_ = ((*GameService::Get().ScreenPoolManager).*kPool).GetFromPool();
    dialog_->Open(dialog_->GetDisplayMode());
    return MakeCloser(dialog_, kPool);
  }
  void Fill() override {
    // Hands over a weak callback instead of a lambda with this, because the dialog may outlive the
    // node during its exit animation.
    dialog_->SetParams(on_confirm_.Get(), title_id_.GetValue().Get(), body_id_.GetValue().Get(),
                       button_id_.GetValue().Get(), graphic_id_.GetValue().Get());
  }
  // The confirmation has no output port for the button. Scripts notice it through the event that
  // the closer sends.
  void OnConfirm() { HideWindow(); }

  NameInput<&ColumnTypes::TextId> title_id_{this, "Title String ID"};
  NameInput<&ColumnTypes::TextId> body_id_{this, "Body String ID"};
  NameInput<&ColumnTypes::TextId> button_id_{this, "Button String ID"};
  NameInput<&kSprite> graphic_id_{this, "Graphic ID"};
  WeakCallback<&ShowConfirmationWindowNode::OnConfirm> on_confirm_{this};
  // Carries the dialog from Open to Fill. The closer has a reference of its own, so it doesn't
  // depend on this field.
  Ref<GenericDialogScreen> dialog_;
};

class ShowInfoWindowNode final : public ShowWindowBaseNode {
  std::function<void()> Open() override {
    constexpr auto kPool = &ScreenPoolManager::GenericInfoScreenPool;
    bubble_ = ((*GameService::Get().ScreenPoolManager).*kPool).GetFromPool();
    bubble_->Open(bubble_->GetDisplayMode());
    return MakeCloser(bubble_, kPool);
  }
  // Runs on each trigger, so a bubble from the pool gets new contents and a new position and keeps
  // none from its last use.
  void Fill() override {
    bubble_->SetParams(body_id_.GetValue().Get(), graphic_id_.GetValue().Get());
    bubble_->SetScreenPosition(position_.GetValue());
  }

  NameInput<&ColumnTypes::TextId> body_id_{this, "Body String ID"};
  NameInput<&kSprite> graphic_id_{this, "Graphic ID"};
  ValueInput<Vector2> position_{this, "Position"};
  Ref<GenericInfoScreen> bubble_;
};

class ShowCinematicTitleNode final : public ShowWindowBaseNode {
  std::function<void()> Open() override {
    // Both inputs are read before a title leaves the pool. Until Open returns its closer, nobody
    // could close a title if a read failed.
    const TextValue text = main_text_id_.GetValue();
    const bool is_ui_based = is_ui_based_.GetValue();
    const auto title = GameService::Get().ScreenPoolManager->CinematicTitleScreenPool.GetFromPool();
    title->Open(ScreenMode::Cinematic);
    // Sets the text here rather than in Fill, which this class leaves empty.
    title->SetParams(text.Get());
    if (is_ui_based) {
      constexpr float kBeforeMenus = 3;
      UICamera& camera = GameService::Get().CameraManager->CinematicUICamera;
      camera.GetCam()->SetDepth(kBeforeMenus);
      camera.SetEnabled(true);
    }
    // Another node may have hidden this title already, and a third node may have reused it since.
    return [title, card = title->GetCard()] {
      // The card tells one use of a pooled title from the next. If the title has been reused
      // since, its card differs from the captured one, and this closer leaves the other node's
      // title alone.
      if (title && title->GetCard() == card) title->Hide();
    };
  }
  // Does nothing on a cancel, so the title stays until it is hidden or the node is cleaned up.
  void OnCancel(bool) override {}

  NameInput<&ColumnTypes::TextId> main_text_id_{this, "Main Text Id"};
  ValueInput<bool> is_ui_based_{this, "Cinematic Is UI Based"};
};

// Works without the pools and the base class above: it creates a new screen for each text and owns
// it through screen_.
class DisplayNarrativeTextNode final : public ScriptNode {
  void Trigger(Flow flow) {
    // Removes the previous text first, also when canceled. A canceled node thus shows nothing new
    // but still continues at "Out".
    screen_.Reset();
    if (!is_canceled_) {
      screen_ = CreateScreen<NarrativeTextScreen>();
      screen_->SetNarrativeParams(character_id_.GetValue().Get(), string_id_.GetValue().Get(),
                                  {x_.GetValue(), y_.GetValue()},
                                  {width_.GetValue(), height_.GetValue()},
                                  {glyphs_per_second_.GetValue(), max_speech_.GetValue()});
      // Opened after its parameters are set, unlike the pooled windows, which are opened first and
      // filled afterwards.
      screen_->Open(to_camera_.GetValue() == CameraWipeCategory::Cinematic ? ScreenMode::Cinematic
                                                                           : ScreenMode::Main);
    }
    out_.Call(flow);
  }
  // Removes the text as soon as the graph stops, while the pooled windows stay until the cleanup.
  void OnGraphStopped() override { screen_.Reset(); }
  // A cancel removes the text and blocks new ones. Lifting it only allows later triggers again and
  // doesn't bring the removed text back.
  void OnCancel(bool cancel) override {
    if (cancel) screen_.Reset();
    is_canceled_ = cancel;
  }
  Ref<NarrativeTextScreen> GetScreen() { return screen_; }

  ScriptInput<&DisplayNarrativeTextNode::Trigger> trigger_{this, "Trigger"};
  NameInput<SheetId::Characters> character_id_{this, "Character ID"};
  NameInput<&ColumnTypes::TextId> string_id_{this, "String ID"};
  ValueInput<float> x_{this, "Position X"};
  ValueInput<float> y_{this, "Position Y"};
  ValueInput<float> width_{this, "Width"};
  ValueInput<float> height_{this, "Height"};
  ValueInput<float> glyphs_per_second_{this, "Glyphs per Second"};
  ValueInput<float> max_speech_{this, "Max Speech (seconds)"};
  ValueInput<CameraWipeCategory> to_camera_{this, "To Camera"};
  ValueOutput<&DisplayNarrativeTextNode::GetScreen> screen_output_{this, "Narrative Text Screen"};
  ScriptOutput out_{this, "Out"};
  OwnedScreen<NarrativeTextScreen> screen_;
  bool is_canceled_ = false;
};

const NodeFunction kWindowActions[] = {
    {"HideWindowNode",
     {"Window"},
     [](Ref<OpenWindow> window) {
       // The port may carry no window, for instance if nothing is connected.
       if (window) window->Hide();
     }},
    {"Custom.Cinematic.KillActiveCinematicTitleNode",
     {},
     [] {
       // Looks the title up in the screen manager, so it also hides one that another node has
       // opened. That node's closer later notices this by the card.
       const auto title = Service::GetScreenManager().GetScreen<CinematicTitleScreen>();
       if (title) title->Hide();
     }},
    NodeFunction("HideNarrativeTextNode", {"Narrative Text Screen"},
                 [](Ref<NarrativeTextScreen> screen) {
                   // Closes the screen but leaves the field of the node that opened it alone. That
                   // node resets its own reference at its next trigger, at a cancel or when its
                   // graph stops.
                   if (screen) screen->Close(true);
                 })
        .IgnoringCancel(),
};

}  // namespace

// Called under ForPlayer, so on a server these nodes open no windows and just pass the flow on.
void AddWindowNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.UI.{0}", kWindowActions);
  const std::string prefix = "Vantor.Script.Nodes.Actions.UI.";
  types.Add<ShowDialogWindowNode>(prefix + "ShowDialogWindowNode");
  types.Add<DisplayNarrativeDialogNode>(prefix + "DisplayNarrativeDialogNode");
  types.Add<ShowConfirmationWindowNode>(prefix + "ShowConfirmationWindowNode");
  types.Add<ShowInfoWindowNode>(prefix + "ShowInfoWindowNode");
  types.Add<DisplayNarrativeTextNode>(prefix + "DisplayNarrativeTextNode");
  types.Add<ShowCinematicTitleNode>(prefix + "Custom.Cinematic.ShowCinematicTitleNode");
}

}  // namespace Vantor
