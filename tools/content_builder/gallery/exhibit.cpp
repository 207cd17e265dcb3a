/*
 * Puts UI templates from the built bundles on a canvas and fills them with the sample content
 * named in their layouts. The constructor opens the bundles; showing a template then replaces the
 * previous stage, copies the template onto it, fills its slots and applies its samples. Slots and
 * samples can bring in further templates, which go through the same steps recursively. Motions are
 * cued afterwards, on the object that showing the template returned.
 */
#include "gallery/exhibit.h"

#include <algorithm>
#include <filesystem>

#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "platform/animation/animator.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "ui/bindings/all_bindings.h"
#include "ui/motion_cue.h"
#include "ui/ui_builder.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {

namespace {

/// The picture behind screens.
constexpr const char* kScenery = "backdrop_quay";
/// The space for a template that is not a screen, in case it fills its parent.
constexpr Vector2 kShelfSize = {720, 480};

// Anchors at the parent's corners with a size delta of zero make the object exactly as large as
// its parent. An existing transform is reused.
void FillParent(SceneObject& object) {
  const Ref<RectTransform> frame =
      object.Get<RectTransform>() ? object.Get<RectTransform>() : object.Add<RectTransform>();
  frame->SetAnchorMin({0, 0});
  frame->SetAnchorMax({1, 1});
  frame->SetSizeDelta({});
  frame->SetAnchoredPosition({});
}

// Node 0 is the root and ends the recursion, so the chain of parents must lead there. The result
// is null as soon as one object on the way is missing.
Ref<SceneObject> FindObjectOf(const Ref<SceneObject>& root, const Layout& layout, int node) {
  // Searches step by step from the root, since the contents of slots may have the same names.
  if (node == 0) return root;
  const Blueprint::Node& object = layout.Nodes[node].Object;
  const Ref<SceneObject> parent = FindObjectOf(root, layout, object.Parent);
  return parent ? parent->FindChild(object.Name) : nullptr;
}

void SendCues(const SceneObject& object, const LayoutMotion& motion) {
  const Ref<Animator> animator = object.Get<Animator>();
  for (const MotionCue& cue : MotionCue::ReadAll(motion)) {
    // An object without an animator is reported in the same way as an animator without the
    // parameter.
    if (!animator || !animator->HasParameter(cue.Parameter)) {
      motion.Source->Report(object.GetName() + " has no motion for " + cue.Parameter);
    } else if (cue.Type == ParameterType::Trigger) {
      animator->SetTrigger(cue.Parameter);
    } else if (cue.Type == ParameterType::Bool) {
      animator->SetBool(cue.Parameter, cue.Value != 0);
    } else {
      animator->SetInteger(cue.Parameter, static_cast<int32_t>(cue.GetExample()));
    }
  }
}

// Wraps each cue in a motion of its own, so that cues in samples are parsed and reported like
// those of real motions.
void SendCues(const SceneObject& object, std::span<const std::string> cues,
              const LayoutNode& node) {
  for (const std::string& cue : cues) SendCues(object, LayoutMotion{node.Source, 0, cue, "", {}});
}

}  // namespace

Exhibitor::Exhibitor(const LayoutBook* book, std::string shipped_folder)
    : book_(book), shipped_folder_(std::move(shipped_folder)) {
  RegisterGameUiComponents();
  const auto open = [&](const std::string& folder, std::string_view prefix,
                        std::string_view suffix) {
    // A missing folder simply adds no bundles; the directory iterator would throw.
    if (!std::filesystem::exists(folder)) return;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
      const std::string name = file.path().filename().string();
      // An empty prefix or suffix matches any name.
      if (!name.starts_with(prefix) || !name.ends_with(suffix) ||
          name.find(".json") != std::string::npos) {
        continue;
      }
      bundles_.push_back(Bundle::OpenBytes(Files::ReadAll(file.path().string()), name));
    }
  };
  open(shipped_folder_, "", Constants::ASSETBUNDLE_EXT);
  // Only the folder of this path is used, so the file name in it does not matter.
  const std::filesystem::path served =
      ContentLoadingUtils::GetDataFile(Constants::UI_SUBDIR, "any").BundlePath;
  open(shipped_folder_ + "/content/" + served.parent_path().string(), "featured_", "");
  // Bundles that failed to open are removed here, since the search and the destructor use the
  // entries without checking for null.
  std::erase(bundles_, nullptr);
  canvas_->Add<Canvas>();
  canvas_->Add<GraphicRaycaster>();
  canvas_->Add<CanvasGroup>();
  canvas_->Add<EventSystem>();
}

// The objects on the canvas show assets from the bundles, so they are destroyed first.
Exhibitor::~Exhibitor() {
  canvas_->Destroy();
  for (const Ref<Bundle>& bundle : bundles_) bundle->Destroy();
}

// Returns the first match in the order of opening, so shipped bundles win over served ones. An
// asset of the right name but another type is passed over.
template <class T>
Ref<T> Exhibitor::Find(std::string_view name) const {
  for (const Ref<Bundle>& bundle : bundles_) {
    if (const Ref<T> found = As<T>(bundle->ReadNow(name))) return found;
  }
  return nullptr;
}

// Keeps the address of the wording, which must stay alive while samples are added. Objects
// returned by an earlier call are destroyed with their stage. The result is null if no bundle has
// the template.
Ref<SceneObject> Exhibitor::Show(const std::string& name, const Wording& wording) {
  wording_ = &wording;
  if (stage_) stage_->Destroy();
  stage_ = canvas_->AddChild("stage");
  FillParent(*stage_);
  const Ref<Image> scenery = stage_->Add<Image>();
  scenery->SetRaycastTarget(false);
  // A canvas on the root node marks a screen, which gets the scenery and the whole stage. Other
  // templates go on a shelf of fixed size before a plain colour.
  if (book_->Read(name).Nodes[0].Find("Canvas")) {
    scenery->SetSprite(Find<Sprite>(kScenery));
    scenery->SetFit(ImageFit::Cover);
    return Instantiate(name, stage_);
  }
  scenery->SetColor({0.11F, 0.2F, 0.29F, 1});
  const Ref<SceneObject> shelf = stage_->AddChild("shelf");
  shelf->Add<RectTransform>()->SetSizeDelta(kShelfSize);
  return Instantiate(name, shelf);
}

// Fills the slots before it applies the samples. The contents of a slot thus receive their own
// samples first, and those of the outer template can still override them. A template must not
// contain itself through slots or samples, or the recursion would not end.
Ref<SceneObject> Exhibitor::Instantiate(const std::string& name, const Ref<SceneObject>& parent) {
  const Ref<SceneObject> blueprint = Find<SceneObject>(name);
  if (!blueprint) return nullptr;
  const Ref<SceneObject> root = SceneObject::Copy(blueprint, parent);
  // Leaves order 1 for a screen that a "before" sample puts behind this one.
  if (const Ref<Canvas> canvas = root->Get<Canvas>()) canvas->SetSortingOrder(2);
  FillSlots(name, root);
  // Hides views into which only the game's cameras draw.
  std::vector<Ref<RawImage>> views;
  root->FindAll(views, /*include_inactive=*/true);
  for (const Ref<RawImage>& view : views) view->SetEnabled(view->GetTexture() != nullptr);
  const Layout layout = book_->Read(name);
  for (int i = 0; i < std::ssize(layout.Nodes); i++) {
    const Ref<SceneObject> object = FindObjectOf(root, layout, i);
    for (const Term& sample : Term::ReadAll(layout.Nodes[i].Sample)) {
      if (object) AddSample(sample, layout.Nodes[i], object);
    }
  }
  return root;
}

void Exhibitor::FillSlots(const std::string& name, const Ref<SceneObject>& root) {
  const TemplateDescription* binding = FindBinding(name);
  if (!binding) return;
  const Layout layout = book_->Read(name);
  for (const ElementDescription& element : binding->Elements) {
    const auto node = layout.Elements.find(element.Name);
    // Skips elements that are no slots and slots that this layout does not have.
    if (!element.Slot || node == layout.Elements.end()) continue;
    const Ref<SceneObject> item =
        Instantiate(std::string(element.Slot->AssetName), FindObjectOf(root, layout, node->second));
    if (item) FillParent(*item);
  }
}

// Tries the meanings of a sample in a fixed order: reserved words, templates, a fill amount,
// sprites and finally text. An earlier meaning hides a later one, so a template called "shown"
// could not be added by its name.
void Exhibitor::AddSample(const Term& sample, const LayoutNode& node,
                          const Ref<SceneObject>& object) {
  const AssetFinder no_assets;
  const Ref<Image> image = object->Get<Image>();
  float amount = 0;
  if (sample.Name == "hidden" || sample.Name == "shown") {
    object->SetActive(sample.Name == "shown");
  } else if (sample.Name == "pressed" || sample.Name == "disabled") {
    std::vector<Ref<VantorButton>> buttons;
    object->FindAll(buttons);
    if (buttons.empty()) return node.Source->Report(node.Object.Name + " has no button");
    // Sets both states, so "pressed" also ends the disabled look and "disabled" releases the
    // button. Of two such samples, the later one counts.
    buttons[0]->TogglePressedState(sample.Name == "pressed");
    buttons[0]->ToggleVisuallyDisabledState(sample.Name == "disabled");
  } else if (sample.Name == "cue") {
    SendCues(*object, sample.Arguments, node);
  } else if (sample.Name == "before" && FindBinding(sample.GetArgument(0))) {
    // The first argument names the template, and the rest are cues for it. It goes on the stage
    // rather than into the object, and its canvas is lowered from order 2 to 1 to lie behind the
    // main screen.
    const Ref<SceneObject> frame = Instantiate(sample.Arguments[0], stage_);
    if (const Ref<Canvas> canvas = frame->Get<Canvas>()) canvas->SetSortingOrder(1);
    SendCues(*frame, std::span(sample.Arguments).subspan(1), node);
  } else if (FindBinding(sample.Name)) {
    int32_t count = 1;
    SettingValue{sample.GetArgument(0), no_assets}.Read(count);
    // In a scroll view, the copies belong two levels down, in the first child of its first child.
    const Ref<SceneObject> list =
        object->Get<ScrollView>() ? object->GetChild(0)->GetChild(0) : object;
    for (int32_t i = 0; i < count; i++) Instantiate(sample.Name, list);
  } else if (image && SettingValue{sample.Name, no_assets}.Read(amount)) {
    // A number such as 0.4 fills an image to that share. Without an image, it is tried as a text
    // instead.
    image->SetFillAmount(amount);
  } else if (const Ref<Sprite> sprite = Find<Sprite>(sample.Name); sprite && image) {
    image->SetSprite(sprite);
  } else {
    AddWords(sample, node, *object);
  }
}

// Changes the first label found, even an inactive one. Quoted samples are shown literally, and
// others are keys into the wording.
void Exhibitor::AddWords(const Term& sample, const LayoutNode& node,
                         const SceneObject& object) const {
  std::vector<Ref<Label>> labels;
  object.FindAll(labels, /*include_inactive=*/true);
  // A single quotation mark does not count as quoted, as it cannot be both the opening and the
  // closing one.
  const bool is_quoted = sample.Name.size() > 1 && sample.Name.starts_with('"');
  const auto found = wording_->find(sample.Name);
  if (labels.empty() || (!is_quoted && found == wording_->end())) {
    return node.Source->Report(sample.Name + " is no sprite, template or text that " +
                               node.Object.Name + " could show");
  }
  // Cuts off both marks: of the four characters in "Go", the two from index 1 remain.
  if (is_quoted) return labels[0]->SetText(sample.Name.substr(1, sample.Name.size() - 2));
  std::vector<FormatArgument> arguments(sample.Arguments.begin(), sample.Arguments.end());
  constexpr size_t kMostArguments = 6;
  // Brings the list to exactly six arguments, so that texts with more placeholders than the sample
  // has values still get a number. Two given arguments are followed by four times 12; a seventh
  // would be dropped.
  arguments.resize(kMostArguments, FormatArgument(12));
  labels[0]->SetText(FormatArguments(found->second, arguments));
}

// The layout must be the one that the root was made from, since the motion refers to its animator
// by node index. Activation climbs past the root up to the canvas and so undoes "hidden" samples
// along the way. If the object is not found, nothing happens.
void Exhibitor::Cue(const Ref<SceneObject>& root, const Layout& layout,
                    const LayoutMotion& motion) {
  const Ref<SceneObject> object = FindObjectOf(root, layout, motion.Animator);
  // The game's code activates objects before it starts their motions.
  for (Ref<SceneObject> above = object; above; above = above->GetParent()) above->SetActive(true);
  if (object) SendCues(*object, motion);
}

}  // namespace Vantor
