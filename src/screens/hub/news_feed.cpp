#include "screens/hub/news_feed.h"

#include <algorithm>

#include "core/collections/tuples.h"
#include "platform/device/browser.h"
#include "player_meta/player_meta_utils.h"
#include "ui/widgets/store_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

constexpr NewsDeeplink kDeeplinks[] = {
    {"ARENA", EventId::ArenaButtonClicked},
    {"ARENA:TROOPS", EventId::ArenaDeepLinked},
    {"CAMPAIGN", EventId::CampaignButtonClicked},
    {"STORE", EventId::ShopButtonClicked},
    {"STORE:FEATURED", EventId::ShopDeepLinked, ShopTabType::Featured},
    {"STORE:CHESTS", EventId::ShopDeepLinked, ShopTabType::Chests},
    {"STORE:CURRENCY", EventId::ShopDeepLinked, ShopTabType::Currency},
    {"STORE:CODES", EventId::ShopDeepLinked, ShopTabType::Chests},
};

bool IsWebAddress(std::string_view link) {
  return link.starts_with("http://") || link.starts_with("https://");
}

}  // namespace

const NewsDeeplink* FindNewsDeeplink(std::string_view key) {
  const auto* link = std::ranges::find(kDeeplinks, key, &NewsDeeplink::Key);
  return link != std::end(kDeeplinks) ? link : nullptr;
}

NewsFeed::NewsFeed(GameScreen<MainMenuElements>& screen, const Parts& parts)
    : ScreenSubView(screen),
      parts_(parts),
      pages_(GetElements().GetNewspaperListBox(), GetElements().GetNewspaperPagesListBox(),
             GetElements().GetRootElement()) {}

void NewsFeed::LoadView() {
  ShowCurrentNews();
  events_.OnClient(EventId::PlayerLoginCompleted, [this] { ShowCurrentNews(); });
}

void NewsFeed::ShowCurrentNews() {
  GetElements().GetNewspaperListBox().ClearItems(/*destroy=*/true);
  GetElements().GetNewspaperPagesListBox().ClearItems(/*destroy=*/true);
  character_atlases_.clear();
  shown_.clear();
  std::vector<NewspaperModel> news = GetCurrentNews();
  if (news.size() > MAX_NEWS_SIZE) news.resize(MAX_NEWS_SIZE);
  for (const NewspaperModel& item : news) AddNewspaperItem(item);
  pages_.OnItemsChanged();
}

void NewsFeed::AddNewspaperItem(const NewspaperModel& news) {
  const auto& item = GetElements().GetNewspaperListBox().CreateItem(parts_.News, true, news.Uid);
  GetElements().GetNewspaperPagesListBox().CreateItem(parts_.Page);
  shown_.push_back(news);

  item.GetBodyElement().SetVisible(news.TextStyle == NEWS_BODY_STYLE);
  item.GetTitleCtaElement().SetVisible(news.TextStyle == NEWS_TITLE_CTA_STYLE);
  item.GetTitleElement().SetVisible(news.TextStyle != NEWS_BODY_STYLE &&
                                    news.TextStyle != NEWS_TITLE_CTA_STYLE);
  item.GetBodyLabel().SetText(GetText(news.Text1));
  for (ILabel* label : {&item.GetTitleTopLabel(), &item.GetTitleCtaTopLabel()}) {
    label->SetText(GetText(news.Text1));
  }
  for (ILabel* label : {&item.GetTitleBottomLabel(), &item.GetTitleCtaBottomLabel()}) {
    label->SetText(news.Text2.empty() ? "" : GetText(news.Text2));
  }
  item.GetTagElement().SetVisible(!news.TagText.empty());
  if (!news.TagText.empty()) item.GetTagTitleLabel().SetText(GetText(news.TagText));
  item.GetTimerElement().SetVisible(news.ShowTimer);
  UpdateTimer(news, item);
  ShowPictures(news, item);
  item.GetNewspaperButton().OnClick = lifetime_.Bind([this, news] {
    if (!pages_.IsBeingSwiped()) OnClicked(news);
  });
}

void NewsFeed::ShowPictures(const NewspaperModel& news, const TemplateNewspaperElements& item) {
  if (!news.Background.empty()) UIUtils::SetSprite(news.Background, item.GetNewspaperImage());
  item.GetChestImage().SetVisible(!news.FeaturedCrateAssetName.empty());
  if (!news.FeaturedCrateAssetName.empty()) {
    UIUtils::SetSprite(news.FeaturedCrateAssetName, item.GetChestImage());
  }
  ISpriteImage& hero = item.GetFeaturedCharacterImage();
  if (news.FeaturedCharAssetName.empty() || news.FeaturedCharBundleName.empty()) {
    return hero.SetVisible(false);
  }
  character_atlases_[std::string(news.Uid)] =
      UIUtils::ShowWithAtlas(news.FeaturedCharBundleName, news.FeaturedCharAssetName, hero);
}

void NewsFeed::OnClicked(const NewspaperModel& news) {
  const NavigationCookie cookie(std::string(news.Uid), std::string(news.Deeplink));
  if (IsWebAddress(news.Deeplink)) {
    parts_.LeaveGamePopup.SetCallback([address = cookie.Destination] { OpenUrl(address); });
    UIUtils::ShowLeaveConfirmationOrError(parts_.LeaveGamePopup);
    return SendClientEvent(EventId::NewspaperSelected, NavigationCookie(cookie));
  }
  const NewsDeeplink* link = FindNewsDeeplink(news.Deeplink);
  if (!link) return;
  if (link->Event == EventId::ShopButtonClicked) {
    SendClientEvent(link->Event, Boxed(StoreUtils::GetBadgedShopTab()));
  } else if (link->Event == EventId::ShopDeepLinked) {
    SendClientEvent(link->Event, Boxed(link->Tab));
  } else {
    SendClientEvent(link->Event);
  }
  SendClientEvent(EventId::NewspaperSelected, NavigationCookie(cookie));
}

void NewsFeed::UpdateTimer(const NewspaperModel& news, const TemplateNewspaperElements& item) {
  if (news.ShowTimer) {
    item.GetTagTimerLabel().SetText(StringFormatUtils::FormatTimeUntil(news.EndTime));
  }
}

void NewsFeed::UpdateTimers() {
  const int64_t now = PlayerMetaUtils::GetTime();
  const auto has_ended = [now](const NewspaperModel& news) {
    return news.ShowTimer && !news.IsCurrent(now);
  };
  if (std::ranges::any_of(shown_, has_ended)) return ShowCurrentNews();
  for (size_t i = 0; i < shown_.size(); i++) {
    UpdateTimer(shown_[i], *GetElements().GetNewspaperListBox().GetItem<TemplateNewspaperElements>(
                               static_cast<int>(i)));
  }
}

}  // namespace Vantor
