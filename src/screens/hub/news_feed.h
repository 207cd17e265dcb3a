#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/event_observers.h"
#include "game/payloads/menu_payloads.h"
#include "screens/base/choice_popups.h"
#include "screens/base/game_screen.h"
#include "screens/hub/newspaper_model.h"
#include "screens/hub/newspaper_scroll_list.h"
#include "ui/bindings/main_menu_elements.h"
#include "ui/bindings/template_newspaper_elements.h"
#include "ui/bindings/template_pagination_elements.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

/// A link in news that opens a screen of the game.
struct NewsDeeplink {
  std::string_view Key;
  EventId Event;
  ShopTabType Tab = ShopTabType::None;
};
/// Null unless the link leads to a screen of the game; a web address doesn't.
const NewsDeeplink* FindNewsDeeplink(std::string_view key);

/// The news on the hub, each on its own page.
class NewsFeed final : public ScreenSubView<MainMenuElements> {
 public:
  /// These objects must outlive the feed.
  struct Parts {
    const TemplateLoader<TemplateNewspaperElements>& News;
    const TemplateLoader<TemplatePaginationElements>& Page;
    ConfirmationPopupScreen& LeaveGamePopup;
  };

  NewsFeed(GameScreen<MainMenuElements>& screen, const Parts& parts);

  void LoadView() override;
  void OnVisibilityChanged(bool is_visible) { pages_.OnVisibilityChanged(is_visible); }
  /// Call this once a second while the feed is visible.
  void UpdateTimers();

 private:
  static constexpr size_t MAX_NEWS_SIZE = 5;
  enum TextStyle { NEWS_TITLE_DEFAULT_STYLE = 1, NEWS_TITLE_CTA_STYLE, NEWS_BODY_STYLE };

  void ShowCurrentNews();
  void AddNewspaperItem(const NewspaperModel& news);
  void ShowPictures(const NewspaperModel& news, const TemplateNewspaperElements& item);
  void OnClicked(const NewspaperModel& news);
  static void UpdateTimer(const NewspaperModel& news, const TemplateNewspaperElements& item);

  const Parts parts_;
  std::vector<NewspaperModel> shown_;
  /// By the uid of the news, since several may show the same hero.
  std::map<std::string, AtlasHold, std::less<>> character_atlases_;
  NewspaperScrollList pages_;
  EventObservers events_;
};

}  // namespace Vantor
