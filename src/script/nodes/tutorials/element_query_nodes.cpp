// Nodes that find screens and their elements. Some report a broken tutorial if the search fails.

#include "content/schema/shared_names.h"
#include "core/logging/debug.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/tutorials/open_screens.h"
#include "script/nodes/tutorials/tutorial_nodes.h"
#include "ui/framework/list_box.h"
#include "ui/framework/mapped_elements.h"

namespace Vantor {
namespace {

using ElementsOf = Ref<MappedElements>;

/// Reports a broken tutorial, and gives null. `error`: null if the cause is already in the log.
template <class... Arguments>
std::nullptr_t Miss(const Script& script, const char* error, const Arguments&... arguments) {
  // The nullptr_t result converts to whichever Ref the caller returns, so a failed search can log,
  // report and return in one statement.
  if (error) Debug::LogError(Format(error, arguments...));
  ReportBrokenTutorial(script);
  return nullptr;
}

// Tells two failures apart. A name that is no known screen class is an error in the script's data
// and is only logged, while a known screen that isn't open means that the tutorial can't go on,
// and is reported as broken.
ElementsOf GetScreen(Script& script, const NameOf<&kScreen>& name) {
  if (const Ref<IScreen> screen = FindOpenScreen(name.Get())) return screen->GetMappedElements();
  if (!IsScreen(name.Get())) {
    Debug::LogError(Format("[GetUIScreenNode] No Type found for screen {0}", name.Get()));
    return nullptr;
  }
  return Miss(script, "[GetUIScreenNode] - Could not find screen in open screens list: {0}",
              name.Get());
}

// Being open isn't enough, as an open screen can be invisible. A closed or unknown screen simply
// gives false, with no report.
bool IsScreenActive(const NameOf<&kScreen>& name) {
  const Ref<IScreen> screen = FindOpenScreen(name.Get());
  return screen && screen->IsVisible();
}

ElementsOf GetSubScreen(Script& script, const TextValue& id, ElementsOf parent) {
  if (!parent || id.Get().empty()) {
    return Miss(script, "[GetUISubScreenNode] - Error finding {0} in supplied Screen Elements.",
                id.Get());
  }
  const ElementsOf found = parent->GetSubScreen(id.Get());
  // Passes no error text, as the cause is in the log already, but still reports the tutorial. The
  // conversion gives both branches the same type.
  return found ? found : ElementsOf(Miss(script, nullptr));
}

// Shared by GetElement and GetListBox, which differ in their error text. That text must take the
// screen as {0} and the element's id as {1}.
Ref<IElement> FindElement(Script& script, const TextValue& id, const ElementsOf& elements,
                          const char* error) {
  if (!elements || id.Get().empty()) {
    // Leaves {0} blank if the elements are missing, so the log shows which input was at fault:
    // null elements with the id "Play" give "Screen: , Element Name: Play".
    return Miss(script, error, elements ? "MappedElements" : "", id.Get());
  }
  const Ref<IElement> found = elements->GetScriptableElement(id.Get());
  return found ? found : Ref<IElement>(Miss(script, nullptr));
}

Ref<IElement> GetElement(Script& script, const TextValue& id, ElementsOf elements) {
  return FindElement(
      script, id, elements,
      "[GetUIElementNode]: Error finding UI element! Screen: {0}, Element Name: {1}");
}

Ref<IListBox> GetListBox(Script& script, const TextValue& id, ElementsOf elements) {
  const Ref<IElement> found =
      FindElement(script, id, elements,
                  "[GetUIElementNode]: Error finding UI list box! Screen: {0}, Element Name: {1}");
  const Ref<IListBox> list = As<IListBox>(found);
  // An element that wasn't found has been reported by FindElement and gives null. One that exists
  // but is of another kind throws instead, with no broken tutorial reported here.
  if (found && !list) throw ArgumentException(Format("{0} is no list", id.Get()));
  return list;
}

// A null list box gives an empty list, not a null one, so a script can loop over the result
// without a check. GetChildren does the same for a null element.
ListValue<ElementsOf> GetSubScreens(Ref<IListBox> list) {
  auto found = ListValue<ElementsOf>::Create();
  if (list) *found = list->GetListBoxElements();
  return found;
}

ListValue<Ref<IElement>> GetChildren(Ref<IElement> element) {
  auto found = ListValue<Ref<IElement>>::Create();
  if (element) *found = element->GetChildElements();
  return found;
}

// Goes by the display mode of the opened screens alone and doesn't ask whether they are visible.
bool IsAnyPopupOpen() {
  const auto screens = Service::GetScreenManager().GetOpenedScreens();
  return std::ranges::any_of(screens, [](const Ref<IScreen>& screen) {
    return screen->GetDisplayMode() == ScreenMode::Popup;
  });
}

// The last text of each row labels the result, and the ones in braces label the inputs, without
// the Script& that some functions take first.
const NodeFunction kElementQueries[] = {
    {"GetUIScreenNode", {"Screen"}, GetScreen, "Screen Elements"},
    {"GetUIScreenActiveNode", {"Screen"}, IsScreenActive, "Is Active"},
    {"GetUISubScreenNode",
     {"Sub Screen ID", "Screen Elements (Parent)"},
     GetSubScreen,
     "Screen Elements"},
    {"GetUIElementNode", {"Element ID", "Screen Elements"}, GetElement, "UI Element"},
    {"GetUIListBoxNode", {"List Box ID", "Screen Elements"}, GetListBox, "UI List Box"},
    {"GetListBoxSubScreensNode", {"UI List Box"}, GetSubScreens, "Child Sub Screens"},
    {"GetUIChildElementsNode", {"UI Element"}, GetChildren, "Child UI Elements"},
    {"GetIsUIElementVisibleNode",
     {"Element"},
     [](Ref<IElement> element) { return element && element->IsVisible(); },
     "Is Visible"},
    {"GetIsAnyPopupOpenNode", {}, IsAnyPopupOpen, "Popups Showing"},
};

}  // namespace

void AddElementQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.UI.{0}", kElementQueries);
}

}  // namespace Vantor
