/*
 * Steps an application through views of the layouts, inspects each view and, if asked, saves
 * pictures. The constructor loads the source tables, the layout book and one wording per locale;
 * the other methods leave these unchanged. `Check` and `Draw` both go through `Visit`, which owns
 * the application and the exhibitor for one call and adds findings to the shared problem list. It
 * hands a view to `Draw` while that view is still on the canvas. `Draw` keeps the pictures in
 * memory and writes the sheets once `Visit` has returned.
 */
#include "gallery/gallery.h"

#include <algorithm>
#include <set>

#include "gallery/contact_sheet.h"
#include "gallery/inspection.h"
#include "platform/rendering/back_end.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/application.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/rect_transform.h"
#include "ui/bindings/all_bindings.h"
#include "ui/ui_builder.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {

namespace {

// Index 0 is the main shape: templates that aren't screens are shown in it alone, and NAME.png is
// drawn in it. The ratios are about 1.78, 1.33 and 2.22.
constexpr PictureSize kShapes[] = {{1334, 750}, {1334, 1000}, {1440, 648}};
// `wordings_` is filled in this order and read with the same index, and index 0 is the language of
// NAME.png.
constexpr const char* kLocales[] = {"en-US", "de-DE"};

// The application ends with this function, so that `Visit` can create its own later. `book_` is
// built after that and counts on the registrations to outlast the application.
std::vector<SourceTable> ReadLayoutTables(SourceTree& sources, const std::string& shipped) {
  // `LayoutBook` needs registered components. An application registers those of the platform.
  const Application application({.ShippedFolder = shipped, .StoresPreferences = false});
  RegisterGameUiComponents();
  return ReadThemeTables(sources);
}

/// Runs long enough for entrance animations to end, but too short for objects to disappear again.
void Settle(Application& application, const SceneObject& root) {
  // Hides the canvas until the last frame, the only one that is looked at: drawing is slow.
  const Ref<CanvasGroup> curtain = root.GetUpward<EventSystem>()->GetObject()->Get<CanvasGroup>();
  curtain->SetAlpha(0);
  // With the last step this makes 0.9 seconds in all.
  for (const double seconds : {0.0, 0.3, 0.3}) application.Step(seconds);
  // Must happen before `Inspect`, which skips whatever stands under a group with an alpha below
  // 0.1.
  curtain->SetAlpha(1);
  application.Step(0.3);
}

/// Reads the drawn frame. A template that isn't a screen stands in the middle; the rest is cut off.
Picture TakePictureOf(const SceneObject& root, bool is_screen) {
  const Picture whole = Drawing::GetBackEnd()->Read(nullptr);
  if (is_screen) return Crop(whole, {whole.Width, whole.Height});
  // Added once to each side length, so a centred template gets 32 pixels around it: 300 x 60 units
  // become a picture of 364 x 124.
  constexpr int kMargin = 64;
  const Rect& rect = root.Get<RectTransform>()->GetRect();
  return Crop(whole,
              {static_cast<int>(rect.Width) + kMargin, static_cast<int>(rect.Height) + kMargin});
}

}  // namespace

// One view of a layout. It refers to the name, the layout and the motion that `Visit` holds, so it
// must not be kept after the callback returns.
struct Gallery::Showing {
  std::string Describe() const {
    return Format("{0}x{1}, {2}{3}", kShapes[Shape].Width, kShapes[Shape].Height, kLocales[Locale],
                  State ? ", " + State->When : "");
  }

  const std::string& Name;
  const Layout& Shown;
  /// States of motions are only drawn in the first shape and in English. Other shapes are only
  /// drawn in German, which needs more room.
  bool IsDrawn() const { return State ? Shape + Locale == 0 : Shape == 0 || Locale > 0; }

  bool IsScreen;
  size_t Shape;
  size_t Locale;
  const LayoutMotion* State;  // Null: only the sample data is shown.
};

// Members are set up in the order of their declarations in the class, and each one here needs
// those before it: the tables need `sources_` and `shipped_`, the book needs `tables_`.
Gallery::Gallery(const std::string& source, std::string shipped, Problems* problems)
    : shipped_(std::move(shipped)),
      problems_(problems),
      sources_(source, problems),
      tables_(ReadLayoutTables(sources_, shipped_)),
      book_(tables_, problems) {
  for (const char* locale : kLocales) {
    Wording& wording = wordings_.emplace_back();
    // On equal ids, the text from "strings" replaces the one from "embedded_strings", as it is
    // read later.
    for (const char* kind : {"embedded_strings", "strings"}) {
      for (const SourceTable& table : sources_.ReadTablesOf(sources_.GetRoot() / kind / locale)) {
        for (const ArtRow& row : ArtRow::GetAll(table, problems_)) {
          wording[row.GetUid()] = row.GetText("Text");
        }
      }
    }
  }
}

std::vector<std::string> Gallery::FindLayouts(std::string_view text) const {
  std::vector<std::string> names;
  for (const auto& [name, rows] : book_.GetAll()) {
    if (!FindBinding(name) && !name.starts_with(kSamplerPrefix)) continue;
    // An exact match drops the partial ones found so far: of "a_hud" and "hud", the text "hud"
    // gives just "hud". An empty text is part of every name.
    if (name == text) return {name};
    if (name.find(text) != std::string::npos) names.push_back(name);
  }
  return names;
}

void Gallery::Visit(const std::vector<std::string>& names, bool draws,
                    const std::function<void(const Showing&, const SceneObject&)>& look) const {
  // The keys leave out shape, language and state, so a fault is reported with the first view that
  // shows it.
  std::set<std::string> known;
  Application application({.ShippedFolder = shipped_,
                           .StoresPreferences = false,
                           .HasManualClock = true,
                           .ShownOn = draws ? Display::Memory : Display::None});
  // Declared after the application, so it is destroyed first, while the application it needs still
  // exists.
  Exhibitor exhibitor(&book_, shipped_);
  for (size_t shape = 0; shape < std::size(kShapes); shape++) {
    Screen::RequestResolution(kShapes[shape].Width, kShapes[shape].Height);
    application.Step(0);
    const auto show = [&](const Showing& showing) {
      if (shape > 0 && !showing.IsScreen) return;
      const Ref<SceneObject> root = exhibitor.Show(showing.Name, wordings_[showing.Locale]);
      if (!root) return problems_->Add(showing.Name, "it has not been built");
      // The sample view runs for a moment first, so that the state is entered from a running
      // animator.
      if (showing.State) {
        application.Step(0.3);
        Exhibitor::Cue(root, showing.Shown, *showing.State);
      }
      const bool is_drawn = draws && showing.IsDrawn();
      // Must precede `Settle`, whose last step draws the frame that `look` reads.
      Drawing::SetSkipsFrames(!is_drawn);
      Settle(application, *root);
      for (const std::string& finding : Inspect(*root)) {
        if (!known.insert(showing.Name + finding).second) continue;
        showing.Shown.Nodes[0].Source->Report(showing.Name + ": " + finding + " (" +
                                              showing.Describe() + ")");
      }
      if (is_drawn) look(showing, *root);
    };
    for (const std::string& name : names) {
      const Layout layout = book_.Read(name);
      const bool is_screen = layout.Nodes[0].Find("Canvas") != nullptr;
      for (size_t locale = 0; locale < std::size(kLocales); locale++) {
        show({name, layout, is_screen, shape, locale, nullptr});
        // Motions of one animator with the same condition share a view. The set starts anew for
        // each language, so that the states are inspected in both.
        std::set<std::pair<int, std::string>> states;
        for (const LayoutMotion& motion : layout.Motions) {
          const bool is_new =
              !motion.When.empty() && states.emplace(motion.Animator, motion.When).second;
          if (is_new) show({name, layout, is_screen, shape, locale, &motion});
        }
      }
    }
  }
}

void Gallery::Draw(const std::vector<std::string>& names, const std::string& folder) const {
  Files::CreateFolder(folder);
  const auto write = [&](const std::string& name, const Picture& picture) {
    Files::WriteAll(folder + "/" + name + ".png", picture.ToPng());
  };
  std::vector<Picture> mains;
  std::map<std::string, std::vector<Picture>> others;
  Visit(names, /*draws=*/true, [&](const Showing& showing, const SceneObject& root) {
    const Picture picture = TakePictureOf(root, showing.IsScreen);
    // Both indexes are unsigned, so their sum is 0 only if both are.
    const bool is_main = !showing.State && showing.Shape + showing.Locale == 0;
    if (is_main) write(showing.Name, picture);
    (is_main ? mains : others[showing.Name]).push_back(showing.IsScreen ? Halve(picture) : picture);
  });
  for (const auto& [name, pictures] : others) write(name + ".sheet", MakeContactSheet(pictures));
  constexpr size_t kPerSheet = 12;
  // A single layout gets no contact sheet. With 30 layouts, contact_1 and contact_2 hold 12
  // pictures each and contact_3 holds 6.
  for (size_t first = 0; first < mains.size() && mains.size() > 1; first += kPerSheet) {
    write(Format("contact_{0}", first / kPerSheet + 1),
          MakeContactSheet(
              std::span(mains).subspan(first, std::min(kPerSheet, mains.size() - first))));
  }
}

}  // namespace Vantor
