/*
 * Turns the text cells "At" and "Size" of layout nodes into settings of their rectangle and layout
 * parts. PlaceNodes picks a way for each node: anchors against the parent, a place in a row or
 * column, or just a RectTransform in a grid. Lengths are first parsed into a share of the parent
 * plus units, and the placing functions work on those. Text that can't be read is reported at the
 * node's source and does not stop the loop.
 */
#include "ui/placement.h"

#include <algorithm>
#include <array>

#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "ui/term.h"

namespace Vantor {

using Pellix::Vector2;

namespace {

struct NamedPlace {
  std::string_view Name;
  Vector2 Point;
};
// Fractions of the parent with y pointing up, so {0, 0} is the bottom left corner. PlaceAt uses
// the same point as the pivot.
constexpr NamedPlace kPlaces[] = {
    {"top_left", {0, 1}},    {"top", {0.5F, 1}},       {"top_right", {1, 1}},
    {"left", {0, 0.5F}},     {"center", {0.5F, 0.5F}}, {"right", {1, 0.5F}},
    {"bottom_left", {0, 0}}, {"bottom", {0.5F, 0}},    {"bottom_right", {1, 0}}};

std::optional<float> ReadUnits(std::string_view text) {
  if (text.starts_with('+')) text.remove_prefix(1);
  float number = 0;
  if (Pellix::Numbers::ParseFloat(text, number) != Pellix::Numbers::ParseResult::Ok) return {};
  return number;
}

/// A length in a layout: "120", "50%" of the parent, "100%-48", "*" for "100%", or "fit".
struct LayoutLength {
  // The share ends at the percent sign and the units follow it: "100%-48" gives Share 1 and Units
  // -48, "50%" gives 0.5 and 0, and "120" gives 0 and 120. Both are optionals, so a bad number in
  // either one rejects the whole text.
  static std::optional<LayoutLength> Read(std::string_view text) {
    if (text == "fit") return LayoutLength{.Fits = true};
    if (text == "*") return LayoutLength{.Share = 1};
    const size_t sign = text.find('%');
    const bool has_share = sign != std::string_view::npos;
    const auto share = has_share ? ReadUnits(text.substr(0, sign)) : 0.0F;
    const std::string_view rest = has_share ? text.substr(sign + 1) : text;
    const auto units = has_share && rest.empty() ? 0.0F : ReadUnits(rest);
    if (!share || !units) return {};
    return LayoutLength{*share / 100, *units};
  }

  // "100%" and "*" both count as filling, but "100%-48" does not and has the extent "Own".
  bool Fills() const { return Share == 1 && Units == 0; }
  const char* GetExtent() const { return Fits ? "Fit" : Fills() ? "Fill" : "Own"; }

  float Share = 0;  // Of the parent.
  float Units = 0;
  bool Fits = false;
};
using LayoutSize = std::array<LayoutLength, 2>;

/// Reads a width and a height, or one length for both.
std::optional<LayoutSize> ReadSize(std::string_view text) {
  const std::vector<std::string> words = SplitWords(text);
  if (words.empty() || words.size() > 2) return {};
  const auto width = LayoutLength::Read(words.front());
  const auto height = LayoutLength::Read(words.back());
  if (!width || !height) return {};
  return LayoutSize{*width, *height};
}

/// Adds the values before the layout's own settings, so that the layout can override them.
void SetFrame(LayoutNode& node, std::initializer_list<std::pair<const char*, Vector2>> values) {
  std::vector<Pellix::Blueprint::Setting>& settings = node.Get("RectTransform").Settings;
  ptrdiff_t count = 0;
  for (const auto& [name, value] : values) {
    // The growing index keeps the given order; inserting at the front each time would reverse it.
    settings.insert(settings.begin() + count++,
                    {name, Pellix::Format("{0} {1}", value.X, value.Y)});
  }
}

void SetWishes(LayoutNode& node, const LayoutSize& size) {
  node.SetDefault("LayoutItem", "Width", size[0].GetExtent());
  node.SetDefault("LayoutItem", "Height", size[1].GetExtent());
}

/// `margins`: none, one for all sides, horizontal and vertical, or left, top, right and bottom.
void PlaceFilling(LayoutNode& node, std::vector<float> margins) {
  // With an empty list the modulo below would divide by zero.
  if (margins.empty()) margins = {0};
  if (margins.size() == 3 || margins.size() > 4) {
    node.Source->Report("\"fill\" has 1, 2 or 4 margins");
  }
  // With two margins, sides 2 and 3 wrap around to 0 and 1, so right equals left and bottom equals
  // top.
  const auto get = [&](size_t side) { return margins[side % margins.size()]; };
  // The upper right offsets are negative to point inwards. "fill 1 2 3 4" gives {1, 4} and {-3,
  // -2}, which leaves 1330 by 744 of a parent of 1334 by 750.
  SetFrame(node, {{"AnchorMin", {0, 0}},
                  {"AnchorMax", {1, 1}},
                  {"OffsetMin", {get(0), get(3)}},
                  {"OffsetMax", {-get(2), -get(1)}}});
}

void PlaceAt(LayoutNode& node, Vector2 point, Vector2 offset, const LayoutSize& size) {
  // The anchors span the share of the parent and touch the named point. "top_right" with "50% 40"
  // gives AnchorMin {0.5, 1} and AnchorMax {1, 1}; the height of 40 comes from SizeDelta.
  const Vector2 low = {point.X * (1 - size[0].Share), point.Y * (1 - size[1].Share)};
  SetFrame(node, {{"AnchorMin", low},
                  {"AnchorMax", low + Vector2{size[0].Share, size[1].Share}},
                  {"Pivot", point},
                  {"SizeDelta", {size[0].Units, size[1].Units}},
                  {"AnchoredPosition", offset}});
}

void PlaceFreely(LayoutNode& node, const std::optional<LayoutSize>& size) {
  std::vector<std::string> words = SplitWords(node.At);
  if (words.empty()) words = {size ? "center" : "fill"};
  std::vector<float> numbers;
  for (const std::string& word : std::span(words).subspan(1)) {
    if (const auto number = ReadUnits(word)) numbers.push_back(*number);
  }
  // Words that are no numbers were skipped above, so a single bad one makes the counts differ and
  // the place is rejected.
  const bool are_numbers = numbers.size() + 1 == words.size();
  if (words[0] == "fill" && are_numbers) return PlaceFilling(node, numbers);
  const auto* place = std::ranges::find(kPlaces, words[0], &NamedPlace::Name);
  if (place == std::end(kPlaces) || !are_numbers || (!numbers.empty() && numbers.size() != 2)) {
    return node.Source->Report("\"" + node.At + "\" is no place");
  }
  if (!size) return node.Source->Report(node.Object.Name + " needs a size");
  // A place without an offset gets {0, 0}.
  numbers.resize(2);
  PlaceAt(node, place->Point, {numbers[0], numbers[1]}, *size);
  for (size_t axis = 0; axis < 2; axis++) {
    // A fitting length has neither share nor units, so its size has to come from the node's own
    // row, column or grid.
    if (!(*size)[axis].Fits) continue;
    if (!node.HasLayout()) {
      return node.Source->Report("outside a row or column only they and grids can fit");
    }
    node.Set(node.Find("LineLayout") ? "LineLayout" : "GridLayout",
             axis == 0 ? "FitsWidth" : "FitsHeight", "true");
  }
}

void PlaceInLine(LayoutNode& node, const Pellix::Blueprint::Part& line,
                 std::optional<LayoutSize> size) {
  const bool is_row =
      std::ranges::count(line.Settings, "Horizontal", &Pellix::Blueprint::Setting::Value) > 0;
  if (!size) {
    // Without content a node fills both directions. With content it fits along the line and fills
    // across it: "fit *" in a row, "* fit" in a column.
    const bool has_content = node.HasLayout() || node.Find("Label");
    size = ReadSize(!has_content ? "*" : is_row ? "fit *" : "* fit");
  }
  for (const LayoutLength& length : *size) {
    // Refuses "50%" as well as "100%-48", whose units keep it from counting as a fill.
    if (length.Share != 0 && !length.Fills()) {
      node.Source->Report("in a row or column a length is units, \"fit\" or \"*\"");
    }
  }
  SetFrame(node, {{"SizeDelta", {(*size)[0].Units, (*size)[1].Units}}});
  SetWishes(node, *size);
}

}  // namespace

void PlaceNodes(Layout& layout) {
  for (LayoutNode& node : layout.Nodes) {
    const std::optional<LayoutSize> size = ReadSize(node.Size);
    if (!size && !node.Size.empty()) node.Source->Report("\"" + node.Size + "\" is no size");
    const bool is_root = &node == layout.Nodes.data();
    const LayoutNode& parent = layout.Nodes[node.Object.Parent];
    if (is_root || !parent.HasLayout()) {
      PlaceFreely(node, size);
      // The template may become an item of a list.
      if (is_root && size) SetWishes(node, *size);
    } else if (!node.At.empty()) {
      // A node with its own "At" leaves the flow of its row, column or grid and is anchored to the
      // parent like any other.
      PlaceFreely(node, size);
      node.Set("LayoutItem", "Free", "true");
    } else if (const auto* line = parent.Find("LineLayout")) {
      PlaceInLine(node, *line, size);
    } else {
      node.Get("RectTransform");
    }
  }
}

std::optional<Vector2> GetFixedSize(const LayoutNode& node) {
  const std::optional<LayoutSize> size = ReadSize(node.Size);
  const auto is_fixed = [](const LayoutLength& length) {
    return !length.Fits && length.Share == 0;
  };
  // "20" gives {20, 20}. An empty or unreadable size gives nothing, without a report.
  if (!size || !std::ranges::all_of(*size, is_fixed)) return {};
  return Vector2{(*size)[0].Units, (*size)[1].Units};
}

}  // namespace Vantor
