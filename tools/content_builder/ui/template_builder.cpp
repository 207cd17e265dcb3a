/*
 * Builds the bundle of one template by matching the elements that its binding asks for with the
 * nodes of its layout. Build checks the names, finds or adds a node for each element, gives it the
 * components of its type, then places and animates the nodes and writes them as a blueprint. All
 * steps work on the same layout_ and bundle_, so their order matters: sizes must be known before
 * placing, and all parts must exist before colours and sprites are resolved. Errors in the layout
 * are reported at their source line while the build goes on.
 */
#include "ui/template_builder.h"

#include <algorithm>

#include "platform/blueprints/record_bytes.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/text/format.h"
#include "ui/motion_controllers.h"
#include "ui/placement.h"

namespace Vantor {

using Pellix::ElementDescription;
using Pellix::ElementType;

namespace {

/// Equals `CameraLayer::UI`.
constexpr int kUiLayer = 5;
/// The button of a hero's card, which must be the first child of the root's first child.
constexpr std::string_view kCardButton = "CharacterCardButton";

// Good for a single Build, which moves the objects out of layout_. It keeps references to the
// binding, the book and the theme, so these must outlive it.
class TemplateBuilder {
 public:
  TemplateBuilder(const Pellix::TemplateDescription& binding, const LayoutBook& book,
                  const Theme& theme)
      : binding_(binding), book_(book), theme_(theme), layout_(book.Read(binding.AssetName)) {}

  Pellix::Bytes Build() {
    if (layout_.Nodes.empty()) {
      layout_.Nodes.push_back({.Object = {.Name = std::string(binding_.AssetName)}});
      layout_.Elements.emplace(binding_.Elements[0].Name, 0);
    } else {
      CheckElements();
    }
    std::string objects;
    for (const ElementDescription& element : binding_.Elements) {
      const int node = FindOrAdd(element);
      AddComponents(element, node);
      // The paths follow the order of the binding's elements, one for each, with "/" alone for the
      // root. Two elements that share an object give the same path twice.
      objects += node == 0 ? "/," : "/" + layout_.Nodes[node].Object.Name + ",";
    }
    layout_.Nodes[0].Set("ElementInfo", "Objects", objects);
    PlaceNodes(layout_);
    AddAnimators(layout_, theme_, bundle_);

    Pellix::Blueprint blueprint;
    for (LayoutNode& node : layout_.Nodes) {
      // Has to run before the object is moved away. It also adds the bundles of the sprites as
      // dependencies, so it must precede Write.
      Finish(node);
      blueprint.Nodes.push_back(std::move(node.Object));
    }
    bundle_.Add(binding_.AssetName, Pellix::ToRecordBytes(blueprint), Pellix::AssetKind::Blueprint);
    return bundle_.Write();
  }

 private:
  // Compares both ways: a name that only the layout has is reported at its own line, an element
  // that only the binding has at the root's line. Spare elements may be missing without a report.
  void CheckElements() const {
    const ArtRow& head = *layout_.Nodes[0].Source;
    for (const auto& [name, node] : layout_.Elements) {
      if (std::ranges::count(binding_.Elements, name, &ElementDescription::Name) > 0) continue;
      layout_.Nodes[node].Source->Report(
          Pellix::Format("{0} has no element {1}", binding_.ClassName, name));
    }
    for (const ElementDescription& element : binding_.Elements) {
      const auto found = layout_.Elements.find(element.Name);
      if (found == layout_.Elements.end()) {
        // Compares addresses to recognise the first element of the binding, which has to be node
        // 0.
        if (!element.IsSpare) head.Report(Pellix::Format("{0} has no place", element.Name));
      } else if (&element == binding_.Elements.data() && found->second != 0) {
        head.Report(Pellix::Format("the root must be {0}", element.Name));
      } else if (element.Name == kCardButton &&
                 found->second != FindFirstChild(FindFirstChild(0))) {
        head.Report("the button of a card must be the first child of the root's first child");
      }
    }
  }

  /// -1 if `parent` has no children.
  int FindFirstChild(int parent) const {
    // Node 0 is the root and nobody's child, so the search starts at 1. The lowest index counts as
    // the first child.
    for (int i = 1; i < std::ssize(layout_.Nodes); i++) {
      if (layout_.Nodes[i].Object.Parent == parent) return i;
    }
    return -1;
  }

  int FindOrAdd(const ElementDescription& element) {
    const auto found = layout_.Elements.find(element.Name);
    if (found != layout_.Elements.end()) return found->second;
    LayoutNode stand_in = {.Object = {.Name = std::string(element.Name), .IsActive = false},
                           .Source = layout_.Nodes[0].Source,
                           .At = "fill"};
    if (element.Type == ElementType::ListBox) stand_in.Get("LineLayout");
    layout_.Nodes.push_back(std::move(stand_in));
    return static_cast<int>(layout_.Nodes.size()) - 1;
  }

  void AddComponents(const ElementDescription& element, int index) {
    LayoutNode& node = layout_.Nodes[index];
    const bool is_placed = node.Source && layout_.Elements.contains(element.Name);
    switch (element.Type) {
      case ElementType::Element:
        return;
      case ElementType::Button:
        return static_cast<void>(node.Get("VantorButton"));
      case ElementType::InputField:
        return static_cast<void>(node.Get("InputField"));
      case ElementType::Slider:
        return static_cast<void>(node.Get("Slider"));
      case ElementType::TextureImage:
        return static_cast<void>(node.Get("RawImage"));
      case ElementType::Label:
        // Only a placed label is blamed for lacking a style; the component is requested in any
        // case.
        if (is_placed && !node.Find("Label")) {
          node.Source->Report(node.Object.Name + " needs a style of text");
        }
        return static_cast<void>(node.Get("Label"));
      case ElementType::ProgressImage:
      case ElementType::SpriteImage:
        // Stand-ins, and roots without a graphic, stay invisible even when the code activates them.
        if (!is_placed || (index == 0 && !node.Find("Graphic"))) {
          node.Set("Image", "FillAmount", "0");
        }
        return static_cast<void>(node.Get("Image"));
      case ElementType::ListBox:
        if (node.Source && !IsList(index)) {
          node.Source->Report(node.Object.Name + " must be a list, row, column or grid");
        }
        return;
      case ElementType::Template:
        if (is_placed) FitSlot(node, *element.Slot);
    }
  }

  bool IsList(int node) const {
    // In a scroll view the list is the first child of the first child. If either is missing the
    // index is -1, which the next line tests before using it.
    if (layout_.Nodes[node].Find("ScrollView")) node = FindFirstChild(FindFirstChild(node));
    return node >= 0 && layout_.Nodes[node].HasLayout();
  }

  void FitSlot(LayoutNode& slot, const Pellix::TemplateDescription& held) const {
    const Layout layout = book_.Read(held.AssetName);
    if (layout.Nodes.empty()) return;
    if (layout.Nodes[0].Find("Canvas")) {
      slot.Source->Report(slot.Object.Name + " would hold a screen");
    }
    // Only a size in plain units is taken over, such as "200 100". A share or "fit" depends on its
    // surroundings, and a size written at the slot itself wins.
    if (slot.Size.empty() && GetFixedSize(layout.Nodes[0])) slot.Size = layout.Nodes[0].Size;
  }

  void Finish(LayoutNode& node) {
    node.Object.Layer = kUiLayer;
    const bool takes_touches = node.Find("VantorButton") || node.Find("InputField") ||
                               node.Find("Slider") || node.Find("ScrollView");
    // An object that takes touches needs a graphic to be hit, so one without gets an image that
    // shows nothing.
    if (takes_touches && !node.Find("Graphic")) node.Set("Image", "FillAmount", "0");
    if (node.Find("Graphic")) {
      // Find also accepts more specific types such as Image under the name "Graphic", hence the
      // look at the part's own type.
      if (node.Get("Graphic").Type == "Graphic") node.Get("Image");
      node.SetDefault("Graphic", "RaycastTarget", takes_touches ? "true" : "false");
    }
    // The rectangle comes first, since other components would otherwise add one.
    std::stable_partition(node.Object.Parts.begin(), node.Object.Parts.end(),
                          [](const auto& part) { return part.Type == "RectTransform"; });
    // Comes last, so that parts and settings added above are resolved too.
    for (Pellix::Blueprint::Part& part : node.Object.Parts) {
      for (Pellix::Blueprint::Setting& setting : part.Settings) Resolve(setting, node);
    }
  }

  /// Replaces the name of a colour or sprite by the theme's value.
  void Resolve(Pellix::Blueprint::Setting& setting, const LayoutNode& node) {
    if (setting.Name.ends_with("Color")) {
      const std::optional<Pellix::Color> color = theme_.Colors.Find(setting.Value);
      if (!color) node.Source->Report("there is no colour " + setting.Value);
      // After an unknown colour the default one is written, so the setting still holds four
      // numbers.
      const auto [red, green, blue, opacity] = color.value_or(Pellix::Color());
      setting.Value = Pellix::Format("{0} {1} {2} {3}", red, green, blue, opacity);
    } else if (setting.Name == "Sprite") {
      const auto sprite = theme_.Sprites.find(setting.Value);
      if (sprite == theme_.Sprites.end()) {
        // Empties the setting while its old value goes into the message.
        node.Source->Report("there is no sprite " + std::exchange(setting.Value, ""));
        return;
      }
      setting.Value = sprite->second.Name;
      bundle_.AddDependency(sprite->second.Bundle);
    }
  }

  const Pellix::TemplateDescription& binding_;
  const LayoutBook& book_;
  const Theme& theme_;
  Layout layout_;
  Pellix::BundleWriter bundle_;
};

}  // namespace

Pellix::Bytes BuildTemplate(const Pellix::TemplateDescription& binding, const LayoutBook& book,
                            const Theme& theme) {
  return TemplateBuilder(binding, book, theme).Build();
}

}  // namespace Vantor
