/*
 * Lists the daily or the persistent operations, chosen by `tab_`, with their progress, reward and
 * claim button. `SetupTab` stores the tab and calls `FillList`, which gets the sorted operations,
 * fits the rows to them and refreshes the badges and the countdown. A claim updates its own row at
 * once and refills the whole list after a delay. The helpers that describe an operation also read
 * `tab_`, so it must be set before they are called.
 */
#include "screens/tasks/operations_screen.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "core/collections/tuples.h"
#include "platform/text/text.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/operation_rules.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

constexpr std::string_view kHighlightAnimState = "isReady";
constexpr std::string_view kDisableAnimState = "isDisabled";
constexpr std::string_view kDefaultAnimState = "isDefault";

/// The entry for a tier, or the last one for a tier beyond the list.
template <class T>
T GetOfTier(std::span<const T> list, int tier) {
  // With three entries, tier 5 gives the third one. An empty list gives a default value, as it has
  // no index to clamp to.
  return list.empty() ? T() : list[std::clamp<ptrdiff_t>(tier, 0, std::ssize(list) - 1)];
}

}  // namespace

void OperationsScreen::OnGameScreenLoaded() {
  daily_button_ = &AddButton(StringId::UI_OPERATIONS_NAV_DAILY, "daily_btn", Tab::Daily);
  persistent_button_ =
      &AddButton(StringId::UI_OPERATIONS_NAV_PERSISTENT, "persistent_btn", Tab::Persistent);
  GetElements().GetCalButton().OnClick = [] {
    SendClientEvent(EventId::LoginRewardsCalendarButtonClicked);
  };
  GetElements().GetOpsEventElement().SetVisible(false);
}

TemplateTabElements& OperationsScreen::AddButton(std::string_view text_id, std::string_view uid,
                                                 Tab tab) {
  auto& item = GetElements().GetHlgNavBtnsListBox().CreateItem(tab_template_, true, uid);
  item.GetTabLabel().SetText(GetText(text_id));
  tabs_.AddRadioButton(item.GetTabTemplateButton(), tab);
  return item;
}

void OperationsScreen::OnVisibilityChanged() {
  // Cleared on both showing and hiding, so handlers are not registered twice and a pending refill
  // doesn't run on a hidden screen.
  events_.Clear();
  claim_delay_.Stop();
  seconds_.Stop();
  if (!IsVisible()) return AnnounceClosing();
  events_.OnClient(EventId::SquadUnlocked, [this](const Boxed<std::string>& squad) {
    squad_popup_->Setup(squad.Value);
    squad_popup_->Open(ScreenMode::Popup);
  });
  events_.OnClient(EventId::DailyOperationsRefreshed, [this] {
    if (tab_ == Tab::Daily) SetupTab(Tab::Daily);
  });
  // The daily tab opens unless only persistent operations have something to claim.
  const bool is_only_other_ready = !PlayerMetaUtils::DoesPlayerHaveUnclaimedDailyOperations() &&
                                   PlayerMetaUtils::DoesPlayerHaveUnclaimedPersistentOperations();
  SetupTab(is_only_other_ready ? Tab::Persistent : Tab::Daily);
  Analytics::EndRegionDelayed(ProfilerRegionId::TasksLoad);
}

void OperationsScreen::SetupTab(Tab tab) {
  // Set first, because `FillList` and what it calls choose their data by `tab_`.
  tab_ = tab;
  tabs_.ToggleButton(tab);
  FillList();
  GetElements().GetVlgOpsListListBox().ResetScrollPosition();
  SendClientEvent(tab == Tab::Daily ? EventId::OperationsTabDailySelected
                                    : EventId::OperationsTabPersistentSelected);
}

void OperationsScreen::UpdateBadges() const {
  // A badge points to the tab that is not open, so the open tab's badge is hidden even with
  // rewards waiting.
  daily_button_->GetBadgeImage().SetVisible(
      tab_ != Tab::Daily && PlayerMetaUtils::DoesPlayerHaveUnclaimedDailyOperations());
  persistent_button_->GetBadgeImage().SetVisible(
      tab_ != Tab::Persistent && PlayerMetaUtils::DoesPlayerHaveUnclaimedPersistentOperations());
}

OperationsScreen::Operation OperationsScreen::Describe(
    std::shared_ptr<OperationProgress> progress) const {
  const ContentDatabase& content = Service::GetContentDatabase();
  // The view stays valid after `progress` is moved below, because `operation.Progress` then keeps
  // the same object alive.
  const std::string_view uid = *progress->OperationUId;
  const int goal = PlayerMetaUtils::GetOperationProgressGoal(uid, progress->Tier);
  const float share = UIUtils::GetShare(progress->CurrentTaskProgress, goal);
  // Rounding up turns a share of 0.004 into 1 percent, so a barely started task sorts ahead of an
  // untouched one.
  Operation operation{.Progress = std::move(progress),
                      .Goal = goal,
                      .Percent = static_cast<int>(std::ceil(share * 100))};
  using TarvoShared::OperationType;
  const bool is_daily = tab_ == Tab::Daily;
  operation.Sort = TarvoShared::GetOperationSortOrder(
      is_daily ? OperationType::DailyOperation : OperationType::PersistentOperation, uid);
  if (!is_daily) {
    // With three task amounts, tiers 0 to 2 have a goal and tier 3 is maxed.
    operation.IsMaxed =
        operation.Progress->Tier >=
        std::ssize(content.GetIntArray(uid, OperationsPersistentColumnId::TaskAmounts));
  }
  return operation;
}

std::vector<OperationsScreen::Operation> OperationsScreen::GetOperations() const {
  std::vector<Operation> operations;
  if (tab_ == Tab::Daily) {
    for (const auto& [uid, progress] : PlayerMetaUtils::GetAvailableDailyOperations()) {
      // A claimed daily operation leaves the list, while active persistent ones stay, even when
      // maxed.
      if (!progress->Claimed) operations.push_back(Describe(progress));
    }
  } else {
    const auto known = PlayerMetaUtils::GetAvailablePersistentOperations();
    for (const Row& row : Service::GetContentDatabase().GetRows(SheetId::OperationsPersistent)) {
      if (!row.GetBool(OperationsPersistentColumnId::IsActive)) continue;
      if (const auto* progress = known.Find(row.GetUid())) {
        operations.push_back(Describe(*progress));
      } else {
        // The account knows a task only once something has been done for it.
        auto fresh = std::make_shared<OperationProgress>();
        fresh->OperationUId = row.GetUid();
        operations.push_back(Describe(std::move(fresh)));
      }
    }
  }
  // Puts maxed operations last and the others by highest percentage, negated so that 80 comes
  // before 30, then by sort order. Maxed ones get 0 in place of a percentage, so only the sort
  // order ranks them. Equal keys keep their order from the source.
  std::ranges::stable_sort(operations, {}, [](const Operation& operation) {
    return std::tuple(operation.IsMaxed, operation.IsMaxed ? 0 : -operation.Percent,
                      operation.Sort);
  });
  return operations;
}

void OperationsScreen::FillList() {
  IListBox& list = GetElements().GetVlgOpsListListBox();
  const std::vector<Operation> operations = GetOperations();
  // Surplus rows go from the end and the others are reused: 5 rows for 3 operations lose the last
  // two.
  while (list.GetItemCount() > std::ssize(operations)) {
    list.RemoveItemAt(list.GetItemCount() - 1, /*destroy=*/true);
  }
  // Ids must be unique, so all are released before rows exchange them.
  for (int i = 0; i < list.GetItemCount(); i++) list.ResetItemId(*list.GetItem(i));
  for (int i = 0; i < std::ssize(operations); i++) {
    auto& row = i < list.GetItemCount() ? *list.GetItem<TemplateOpsListItemElements>(i)
                                        : list.CreateItem(row_template_);
    list.SetItemId(row, *operations[i].Progress->OperationUId);
    SetupOperationItem(row, operations[i]);
  }
  UpdateBadges();
  RefreshDailyTimer();
}

// Runs for new and reused rows, so it must set every part that can differ between operations,
// whichever one the row showed before.
void OperationsScreen::SetupOperationItem(TemplateOpsListItemElements& row,
                                          const Operation& operation) {
  const std::string_view uid = *operation.Progress->OperationUId;
  const int progress = operation.Progress->CurrentTaskProgress;
  const bool is_done = progress >= operation.Goal;
  // Reaching the goal is not enough: a maxed operation has no tier left to claim, and a claimed
  // one must not be offered again.
  const bool is_ready = is_done && !operation.IsMaxed && !operation.Progress->Claimed;
  AddItemRewardForOperation(row, operation);
  row.GetNameLabel().SetText(GetDescription(uid));
  // Progress can pass the goal, so 12 of 10 is shown as 10 of 10.
  row.GetTaskProgressLabel().SetText(
      StringFormatUtils::FormatShare(std::min(progress, operation.Goal), operation.Goal));
  row.GetTaskProgressLabel().SetColor(is_done ? UIUtils::OPERATION_COMPLETE_COLOR
                                              : UIUtils::OPERATION_DEFAULT_COLOR);
  row.GetEventCheckMarkImage().SetVisible(is_done);

  // The handler holds its own shared pointer, which keeps the progress alive after the list of
  // operations is gone, even a fresh one made by `GetOperations`. The row is only captured by
  // reference.
  IButton& claim = SetUpButton(
      row.GetRewardCollectTemplate(),
      GetText(operation.IsMaxed ? StringId::UI_OPERATIONS_CLAIM_COMPLETE
                                : StringId::CLAIM_BUTTON_TEXT),
      [this, &row, progress = operation.Progress] { OnOperationClaimClicked(row, progress); });
  claim.SetEnabled(is_ready);
  // A reused row already has this entry from its first setup.
  if (!row.GetMappedElements().HasScriptableElement("claimBtn")) {
    row.GetMappedElements().AddScriptableElement("claimBtn", &claim);
  }
  IElement& animator = row.GetTemplateOpsListItemElement();
  animator.SetAnimatorBool(kHighlightAnimState, is_ready);
  animator.SetAnimatorBool(kDefaultAnimState, !is_ready);
  animator.SetAnimatorBool(kDisableAnimState, operation.IsMaxed);
}

void OperationsScreen::AddItemRewardForOperation(const TemplateOpsListItemElements& row,
                                                 const Operation& operation) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view uid = *operation.Progress->OperationUId;
  // For a persistent operation, both values are replaced below with those of its tier. Past the
  // last tier, `GetOfTier` repeats the last reward, so a maxed row still shows one.
  std::string_view item = content.GetString(uid, OperationsDailyColumnId::RewardItem, "");
  int amount = content.GetInt(uid, OperationsDailyColumnId::RewardAmount);
  if (tab_ == Tab::Persistent) {
    const int tier = operation.Progress->Tier;
    item = GetOfTier(content.GetStringArray(uid, OperationsPersistentColumnId::RewardItems), tier);
    amount = GetOfTier(content.GetIntArray(uid, OperationsPersistentColumnId::RewardAmounts), tier);
  }
  std::string_view icon = ItemClientUtils::GetItemIcon(item);
  if (icon.empty()) {
    // An invitation without a picture shows that of its squad.
    icon = content.GetString(content.GetString(item, InventoryItemsColumnId::ItemRefUid, ""),
                             SquadsColumnId::AssetName, "");
  }

  IListBox& list = row.GetHlgRewardsListBox();
  // A row shows a single reward, so its first item is reused once created.
  auto& reward = list.GetItemCount() > 0 ? *list.GetItem<TemplateItemElements>(0)
                                         : list.CreateItem(reward_template_);
  ItemClientUtils::SetItemSprites(reward.GetItemDataTapeTemplate(), &reward.GetRootItemItemImage(),
                                  item, icon);
  reward.GetAmountLabel().SetText(StringFormatUtils::FormatAmount(amount));
}

std::string OperationsScreen::GetDescription(std::string_view uid) const {
  const ContentDatabase& content = Service::GetContentDatabase();
  const auto get = [&](Column daily, Column persistent) {
    return content.GetString(uid, tab_ == Tab::Daily ? daily : persistent, "");
  };
  const std::string_view description =
      get(OperationsDailyColumnId::Description, OperationsPersistentColumnId::Description);
  // Tasks for a role have types such as "collect_character_role:operative".
  const std::string_view type =
      get(OperationsDailyColumnId::TaskType, OperationsPersistentColumnId::TaskType);
  // For the type above, the part after the colon gives "ROLE_OPERATIVE", whose text is inserted in
  // the description. Types without both a colon and "_role" use the description alone.
  const size_t role = type.find(':');
  if (role == type.npos || type.find("_role") == type.npos) return GetText(description);
  return GetText(description, GetText("ROLE_" + Text::ToUpper(type.substr(role + 1))));
}

void OperationsScreen::OnOperationClaimClicked(TemplateOpsListItemElements& row,
                                               const std::shared_ptr<OperationProgress>& progress) {
  const std::string_view uid = *progress->OperationUId;
  // The claim comes first so that `Describe` below reads the state it leaves behind.
  tab_ == Tab::Daily ? PlayerMetaUtils::ClaimDailyOperations(uid)
                     : PlayerMetaUtils::ClaimPersistentOperations(uid);
  // Shows the task's new state at once, but leaves the row in its position for a moment.
  SetupOperationItem(row, Describe(progress));
  // The refill drops a claimed daily task and sorts the rest again. It uses the tab open at that
  // time, and hiding the screen stops it.
  claim_delay_.Start(CLAIM_FX_DELAY_SEC, [this] { FillList(); });
  SendClientEvent(EventId::OperationRewardClaimed);
}

void OperationsScreen::RefreshDailyTimer() {
  // A countdown from an earlier call must not go on after a switch to the other tab.
  seconds_.Stop();
  const OperationsElements& elements = GetElements();
  const bool is_daily = tab_ == Tab::Daily;
  const bool waits = is_daily && PlayerMetaUtils::AreAllDailyOperationsClaimed();
  elements.GetEmptyLabel().SetVisible(waits);
  elements.GetOpsEmptyImage().SetVisible(waits);
  if (!waits) return;
  // Reads the expiry time anew on each tick, so a changed timestamp shows without a restart.
  const auto update = [this](int) {
    GetElements().GetEmptyLabel().SetText(
        GetText(StringId::UI_OPERATIONS_DAILY_REFRESH_TIME,
                StringFormatUtils::FormatTimeUntil(
                    PlayerMetaUtils::GetDailyOperations()->ExpireTimestamp)));
  };
  // Sets the text now, without waiting for the first tick.
  update(0);
  seconds_.Start(update);
}

}  // namespace Vantor
