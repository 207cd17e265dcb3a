/*
 * Shows one crate at a time, with its rewards and the wins still missing for it, and lets the
 * player page through the others. Loading collects the crates sorted by level, `Setup` picks the
 * first page, and the arrows then move `crate_index_` by one. Every page goes through
 * `DisplayCrate`, which compares the crate's level with the tier that the alliance's current wins
 * give. Nothing bounds the index there, so `Setup` clamps it and the arrows are hidden where there
 * is no neighbour.
 */
#include "screens/alliance/alliance_crate_info_popup_screen.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "player_meta/alliance/alliance_manager.h"
#include "screens/alliance/alliance_widgets.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

static int GetLevel(std::string_view crate_uid) {
  return Service::GetContentDatabase().GetInt(crate_uid, AllianceCratesColumnId::CrateLevel);
}

static int GetWinsRequired(std::string_view crate_uid) {
  return Service::GetContentDatabase().GetInt(crate_uid, AllianceCratesColumnId::WinRequired);
}

/// Wins of the player's alliance in this week.
static int GetWins() {
  const auto& alliance = AllianceManager::Get().GetAllianceData();
  // Without an alliance record the wins count as 0, so callers need no check of their own.
  return alliance ? alliance->TotalWins : 0;
}

void AllianceCrateInfoPopupScreen::OnGameScreenLoaded() {
  for (const std::string_view uid :
       Service::GetContentDatabase().GetAllUids(SheetId::AllianceCrates)) {
    // Levels start at 1, because `Setup` turns a level into an index by subtracting one. An entry
    // below that is logged and left out rather than shifting the others.
    if (GetLevel(uid) < 1) {
      Debug::LogErrorFormat("{0} can't have a level lower then 1. ", uid);
    } else {
      crate_uids_.push_back(uid);
    }
  }
  // Sorts by the level looked up for each uid. The order matters twice: the arrows step through
  // neighbouring levels, and `DisplayCrate` takes the wins of the crate before as the start of the
  // meter.
  std::ranges::sort(crate_uids_, {}, GetLevel);
  CrateInfoElements& elements = GetElements();
  // `DisplayCrate` shows the arrows that lead to another crate.
  elements.GetNextCrateButton().OnClick = [this] { DisplayCrate(crate_index_ + 1); };
  // Both arrows stay hidden until a crate is displayed. If there are no crates, `Setup` displays
  // none, so no click can index the empty vector.
  elements.GetNextCrateButton().SetVisible(false);
  elements.GetPrevCrateButton().OnClick = [this] { DisplayCrate(crate_index_ - 1); };
  elements.GetPrevCrateButton().SetVisible(false);
  elements.GetBtnBuyTemplate().SetVisible(false);
  elements.GetBtnOpenTemplate().SetVisible(false);
  progress_meter_ = std::make_unique<SequencedProgressMeter>(elements.GetMeterTemplate());
  elements.GetTapes1Label().SetText(GetText(StringId::SHARDS));
  elements.GetTapes2Label().SetText(GetText(StringId::SHARDS));
  elements.GetRarity1Label().SetText(GetText(StringId::LEGENDARY));
  elements.GetRarity2Label().SetText(GetText(StringId::ULTIMATE));
  elements.GetHeader1Label().SetText(GetText(StringId::CONTAINS));
  elements.GetHeader2Label().SetText(GetText(StringId::WITH_AT_LEAST));
}

void AllianceCrateInfoPopupScreen::Setup(bool is_in_event, int crate_level) {
  // Waits because the crate list and the progress meter are only made in `OnGameScreenLoaded`.
  NotifyWhenReady([this, is_in_event, crate_level] {
    is_in_event_ = is_in_event;
    // Also protects the clamp below, whose upper bound would be -1 and so less than its lower
    // bound.
    if (crate_uids_.empty()) return;
    // With five crates, level 3 gives index 2, level 0 gives index 0 and level 9 gives index 4.
    DisplayCrate(std::clamp(crate_level - 1, 0, static_cast<int>(crate_uids_.size()) - 1));
  });
}

// `index` must be valid in `crate_uids_`. The page is rebuilt in full each time, since the same
// elements serve all crates.
void AllianceCrateInfoPopupScreen::DisplayCrate(int index) {
  crate_index_ = index;
  const std::string_view uid = crate_uids_[index];
  const int level = GetLevel(uid);
  const int current_level = AllianceUtils::GetCrateTier(GetWins()).Level;
  CrateInfoElements& elements = GetElements();
  SetPopupTitle(GetText(StringId::ALLIANCE_CRATE_INFO_POPUP_TITLE, level));
  // The next crate to win isn't locked, only those after it: at level 2, crate 3 has no lock and
  // crate 4 has one.
  elements.GetLockImage().SetVisible(current_level + 1 < level);
  ShowProgress(level, GetWinsRequired(uid),
               index > 0 ? GetWinsRequired(crate_uids_[index - 1]) : 0);
  RefreshItemList(uid);
  elements.GetCrateVfxTemplateTemplate()
      .GetInstance()
      .GetTemplateAllianceCrateVfxElement()
      .SetAnimatorInteger("cratelevel", level);
  // During the event, paging back ends at the crate already won. At level 2, page 3 has an arrow
  // back to page 2, but page 2 has none to page 1. Outside the event all crates can be reached.
  elements.GetPrevCrateButton().SetVisible(index >= 1 && (!is_in_event_ || level > current_level));
  elements.GetNextCrateButton().SetVisible(index + 1 < static_cast<int>(crate_uids_.size()));
}

void AllianceCrateInfoPopupScreen::ShowProgress(int level, int wins_required, int wins_before) {
  CrateInfoElements& elements = GetElements();
  const int current_level = AllianceUtils::GetCrateTier(GetWins()).Level;
  const bool is_next = level == current_level + 1;
  elements.GetInstructionsLabel().SetVisible(is_in_event_ && level > current_level);
  elements.GetMeterTemplate().SetVisible(is_in_event_ && is_next);
  // Only the next crate has a meter. The text set here is seen for later crates alone, since the
  // label is hidden for those already won.
  if (!is_next) {
    elements.GetInstructionsLabel().SetText(GetText(StringId::ALLIANCE_UNLOCK_PREVIOUS_CRATE));
    return;
  }
  elements.GetInstructionsLabel().SetText(GetText(current_level == 0
                                                      ? StringId::ALLIANCE_CRATE_PROGRESS_EARN
                                                      : StringId::ALLIANCE_CRATE_PROGRESS_UPGRADE,
                                                  std::max(0, wins_required - GetWins()), level));
  // The meter covers only the stretch between two crates. If the previous one took 100 wins and
  // this one takes 250, an alliance with 160 wins has gone 60 of 150.
  const int way = wins_required - wins_before;
  const int gone = GetWins() - wins_before;
  progress_meter_->OnReady();
  progress_meter_->Initialize(0, UIUtils::GetShare(gone, way), /*skip_fill_animation=*/true);
}

void AllianceCrateInfoPopupScreen::RefreshItemList(std::string_view crate_uid) {
  CrateInfoElements& elements = GetElements();
  const std::vector<AllianceWidgets::CrateItem> items = AllianceWidgets::GetCrateItems(crate_uid);
  elements.GetItemMultipleElement().SetVisible(!items.empty());
  elements.GetRarityContainerElement().SetVisible(!items.empty());
  const ITemplate<TemplateItemElements> slots[] = {
      elements.GetItem1Template(), elements.GetItem2Template(), elements.GetItem3Template()};
  // Slots keep their state from the page before, so those without an item are hidden. Items after
  // the third aren't shown.
  for (size_t i = 0; i < std::size(slots); i++) {
    slots[i].SetVisible(i < items.size());
    if (i >= items.size()) continue;
    UIUtils::SetSprite(items[i].Sprite, slots[i].GetInstance().GetRootItemItemImage());
    slots[i].GetInstance().GetAmountLabel().SetText(
        StringFormatUtils::FormatAmount(items[i].Count));
  }
  // The guaranteed rarities come from a reward picked for this crate by the player's level, so
  // they can't be read from the crate's uid alone.
  const AllianceUtils::CrateRewardData reward = AllianceUtils::GetCrateRewardData(
      AllianceUtils::GetCrateRewardUidBasedOnPlayerLevel(crate_uid));
  const auto show_minimum = [](IButton& element, ILabel& label, int amount) {
    element.SetVisible(amount >= 1);
    label.SetText(StringFormatUtils::FormatAmount(amount));
  };
  show_minimum(elements.GetRarity1Button(), elements.GetAmount1Label(), reward.MinLegendary);
  show_minimum(elements.GetRarity2Button(), elements.GetAmount2Label(), reward.MinUltimate);
  // Hides the whole section, with its header, when neither rarity is guaranteed.
  elements.GetBottomElement().SetVisible(reward.MinLegendary > 0 || reward.MinUltimate > 0);
}

}  // namespace Vantor
