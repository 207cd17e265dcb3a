#include "screens/results/battle_end_pvp_screen.h"

#include <algorithm>
#include <utility>

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "player_meta/home_link.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/character_stats.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/character_card_wrapper.h"

namespace Vantor {

using TarvoShared::BattleResult;
using TarvoShared::ConstantUtils::Get;
namespace GameConstants = TarvoShared::GameConstants;

struct BattleEndPvpScreen::Slot {
  BattleEndPvpScreen::Card Card;
  IElement& Bar;
  IElement& DeltaBar;
  IElement& Flyout;
  ILabel& FlyoutLabel;
  ILabel& LevelLabel;
  ILabel& XpLabel;
};

std::array<BattleEndPvpScreen::Slot, BattleEndPvpScreen::SLOTS> BattleEndPvpScreen::GetSlots()
    const {
  const BattleEndPvpElements& e = GetElements();
  return {
      {{e.GetImgMember1Template(), e.GetXpProgressBar1Element(), e.GetXpProgressBarDelta1Element(),
        e.GetTextFlyup1Element(), e.GetTeamCardsTeamMember1Xp1XpBar1TextFlyup1TextFlyupLabel(),
        e.GetLevel1Label(), e.GetXp1Label()},
       {e.GetImgMember2Template(), e.GetXpProgressBar2Element(), e.GetXpProgressBarDelta2Element(),
        e.GetTextFlyup2Element(), e.GetTeamCardsTeamMember2Xp2XpBar2TextFlyup2TextFlyupLabel(),
        e.GetTeamCardsTeamMember2Xp2XpStats3Level3Label(),
        e.GetTeamCardsTeamMember2Xp2XpStats3Xp3Label()},
       {e.GetImgMember3Template(), e.GetXpProgressBar3Element(), e.GetXpProgressBarDelta3Element(),
        e.GetTextFlyup3Element(), e.GetTeamCardsTeamMember3Xp3XpBar3TextFlyup3TextFlyupLabel(),
        e.GetTeamCardsTeamMember3Xp3XpStats3Level3Label(),
        e.GetTeamCardsTeamMember3Xp3XpStats3Xp3Label()}}};
}

std::array<BattleEndPvpScreen::Card, BattleEndPvpScreen::SLOTS>
BattleEndPvpScreen::GetOpponentCards() const {
  const BattleEndPvpElements& e = GetElements();
  return {e.GetImgOpponentMember1Template(), e.GetImgOpponentMember2Template(),
          e.GetImgOpponentMember3Template()};
}

BattleEndPvpScreen::BattleEndPvpScreen(
    const std::function<void()>& on_close, std::shared_ptr<const BattleResult> own_result,
    std::shared_ptr<const BattleResult> opponent_result,
    std::shared_ptr<const TarvoShared::OpponentMatchmakingInfoResult> opponent,
    std::shared_ptr<const TarvoShared::ArenaEndResult> arena_result)
    : BattleEndScreenBase(on_close),
      own_result_(std::move(own_result)),
      opponent_result_(std::move(opponent_result)),
      opponent_(std::move(opponent)),
      arena_result_(std::move(arena_result)),
      is_draw_(own_result_ && opponent_result_ && own_result_->Stars > 0 &&
               opponent_result_->Stars > 0),
      is_victory_(own_result_ && own_result_->Stars > 0 && !is_draw_) {
  AtlasManager& atlases = *GameService::Get().AtlasManager;
  atlases_[0] = atlases.LoadAtlas(AtlasName::CHARACTERS);
  atlases_[1] = atlases.LoadAtlas(AtlasName::STATUS_UNCOMPRESSED);
}

void BattleEndPvpScreen::SetArenaResult(
    std::shared_ptr<const TarvoShared::ArenaEndResult> arena_result) {
  if (arena_result_ || !arena_result) return;
  arena_result_ = std::move(arena_result);
  if (is_filled_) InitializeElementsFromArenaData();
}

// Filling it

void BattleEndPvpScreen::Initialize() {
  SetContinueButton(
      SetUpButton(GetElements().GetBtnContinueTemplate(), GetText(StringId::CONTINUE), nullptr));
  SetUpNames();
  SetUpTeams();
  SetUpStats();
  is_filled_ = true;
  if (arena_result_) InitializeElementsFromArenaData();
  Analytics::EndRegionDelayed(ProfilerRegionId::PVPBattleResultsLoad);
  AnnounceOpening();
}

void BattleEndPvpScreen::SetUpNames() const {
  const BattleEndPvpElements& elements = GetElements();
  elements.GetTitleLabel().SetText(GetText(is_draw_      ? StringId::DRAW
                                           : is_victory_ ? StringId::VICTORY
                                                         : StringId::DEFEAT));
  elements.GetVsLabel().SetText(GetText(StringId::VS));
  elements.GetRewardTitleLabel().SetText(GetText(StringId::REWARDS_LABEL_TITLE));
  const auto set_avatar = [](ITemplate<TemplateProfilePicElements> picture, std::string_view uid) {
    ArenaClientUtils::SetAvatar(uid, picture.GetInstance().GetProfilePicPicBgCellPicImage());
  };
  elements.GetPlayerNameLabel().SetText(PlayerMetaUtils::GetName());
  set_avatar(elements.GetProfile2PicTemplate(), PlayerMetaUtils::GetCurrentAvatar());
  elements.GetOpponentNameLabel().SetText(opponent_ ? opponent_->OpponentName.value_or("") : "");
  if (opponent_) {
    set_avatar(elements.GetProfile1PicTemplate(), opponent_->OpponentAvatar.value_or(""));
  }
}

void BattleEndPvpScreen::SetUpTeams() {
  const auto add_all = [](std::vector<Fighter>& team, const BattleResult* result) {
    if (!result || !result->Stats) return;
    for (const auto& stats : *result->Stats) team.push_back({stats->CharacterUid.value_or("")});
  };
  add_all(own_team_, own_result_.get());
  if (opponent_ && opponent_->OpponentCharacterSelection) {
    for (const auto& character : *opponent_->OpponentCharacterSelection) {
      if (character) opponent_team_.push_back({character->Uid.value_or(""), character});
    }
  } else {
    add_all(opponent_team_, opponent_result_.get());
  }
  is_rewarded_.resize(own_team_.size());

  const auto slots = GetSlots();
  const auto opponent_cards = GetOpponentCards();
  for (size_t i = 0; i < SLOTS; i++) {
    const Slot& slot = slots[i];
    slot.Card.SetVisible(i < own_team_.size());
    opponent_cards[i].SetVisible(i < opponent_team_.size());
    if (i < opponent_team_.size()) {
      SetUpCard(opponent_cards[i], opponent_team_[i], own_team_, /*is_own=*/false);
    }
    if (i >= own_team_.size()) continue;
    SetUpCard(slot.Card, own_team_[i], opponent_team_, /*is_own=*/true);
    const auto hero = PlayerMetaUtils::GetCharacterDataIfUnlocked(own_team_[i].Uid);
    if (!hero) continue;
    xp_meters_.push_back(std::make_unique<XpProgressWrapper>(
        slot.Bar, &slot.DeltaBar,
        XpProgressWrapper::Parts{.FlyoutElement = &slot.Flyout,
                                 .FlyoutLabel = &slot.FlyoutLabel,
                                 .LevelLabel = &slot.LevelLabel,
                                 .XpLabel = &slot.XpLabel},
        QueueFlyoutText));
    xp_meters_.back()->SetData({hero->Level, hero->Xp, hero->Level, hero->Xp});
  }
}

void BattleEndPvpScreen::SetUpCard(const Card& card, const Fighter& fighter,
                                   const std::vector<Fighter>& others, bool is_own) {
  const TemplateCharacterCardElements& elements = card.GetInstance();
  if (is_own) {
    CharacterCardWrapper::SetupPlayerCharacter(elements, fighter.Uid, /*show_power=*/true);
  } else {
    CharacterCardWrapper::SetupCoreElements(elements, fighter.Uid, fighter.Data.get(),
                                            /*show_power=*/true);
  }
  elements.GetRivalTopElement().SetVisible(IsRival(fighter, others));
  elements.GetRivalTopLabel().SetText(GetText(StringId::MATCH_RIVAL_TAG));
}

bool BattleEndPvpScreen::IsRival(const Fighter& fighter, const std::vector<Fighter>& others) {
  return std::ranges::any_of(others, [&](const Fighter& other) {
    return TarvoShared::CharacterStatsUtils::IsValidHeroRival(fighter.Uid, other.Uid);
  });
}

void BattleEndPvpScreen::SetUpStats() {
  const BattleEndPvpElements& elements = GetElements();
  for (ILabel* label : {&elements.GetTeamStat1DescLabel(), &elements.GetOpponentStat1DescLabel()}) {
    label->SetText(GetText(StringId::UNITS_DEFEATED));
  }
  for (ILabel* label : {&elements.GetTeamStat2DescLabel(), &elements.GetOpponentStat2DescLabel()}) {
    label->SetText(GetText(StringId::HEROES_DEFEATED));
  }
  const BattleResult own = own_result_ ? *own_result_ : BattleResult();
  const BattleResult other = opponent_result_ ? *opponent_result_ : BattleResult();
  const std::array<int32_t, 2> units_score = {own.ComputeUnitsScore(), other.ComputeUnitsScore()};

  // Two blocks of four; the scores grow with each.
  const auto add = [this](ILabel& own_label, ILabel& other_label, std::array<int32_t, 2> from,
                          std::array<int32_t, 2> to) {
    stat_displays_.emplace_back(own_label, static_cast<float>(from[0]), static_cast<float>(to[0]));
    stat_displays_.emplace_back(other_label, static_cast<float>(from[1]),
                                static_cast<float>(to[1]));
  };
  add(elements.GetTeamStat1ValueLabel(), elements.GetOpponentStat1ValueLabel(), {},
      {own.UnitsDefeated, other.UnitsDefeated});
  add(elements.GetTeamStat3ValueLabel(), elements.GetOpponentStat3ValueLabel(), {}, units_score);
  add(elements.GetTeamStat2ValueLabel(), elements.GetOpponentStat2ValueLabel(), {},
      {own.PlayerUnitsDefeated, other.PlayerUnitsDefeated});
  add(elements.GetTeamStat3ValueLabel(), elements.GetOpponentStat3ValueLabel(), units_score,
      {own.ComputeTotalScore(), other.ComputeTotalScore()});
}

void BattleEndPvpScreen::InitializeElementsFromArenaData() {
  const TarvoShared::ArenaEndResult& result = *arena_result_;
  const auto updates = TarvoShared::View(result.CharacterUpdates);
  if (updates.size() == xp_meters_.size()) {
    for (size_t i = 0; i < updates.size(); i++) {
      const auto& gain = *updates[i];
      xp_meters_[i]->SetData({gain.FromLevel, gain.FromXp, gain.ToLevel, gain.ToXp});
    }
  } else {
    Debug::LogInfo("BattleEndPvpScreen: arenaResult.CharacterUpdates does not match meterCount");
  }
  if (updates.size() == is_rewarded_.size()) {
    for (size_t i = 0; i < updates.size(); i++) is_rewarded_[i] = updates[i]->RewardEligible;
  } else {
    Debug::LogInfo(
        "BattleEndPvpScreen: arenaResult.CharacterUpdates does not match characterRewardFlags");
  }

  IListBox& rewards = GetElements().GetBattleRewardsListBox();
  trophy_count_ =
      &AddRewardItem(rewards, GetText(StringId::TROPHIES), "IconTrophy").GetRewardCountLabel();
  const std::string_view currency = Get(GameConstants::PVP_REWARD_UID);
  if (!currency.empty() && result.CurrencyEarned > 0) {
    currency_count_ = &AddRewardItem(rewards, currency).GetRewardCountLabel();
  }
  const std::string bonus = result.RivalBonusUidEarned.value_or("");
  if (bonus.empty() || result.RivalBonusAmountEarned <= 0) return;
  rival_bonus_count_ =
      bonus == currency ? currency_count_ : &AddRewardItem(rewards, bonus).GetRewardCountLabel();
}

// The reveal

void BattleEndPvpScreen::StartAnimations() {
  ShowCards();
  IElement& screen = GetElements().GetBattleEndPvpElement();
  screen.SetAnimatorTrigger(ANIMATION_TRIGGER_SHOW);
  screen.SetAnimatorBool("Victory", is_victory_);
  screen.SetAnimatorBool("Defeat", !is_victory_ && !is_draw_);
  screen.SetAnimatorTrigger("ShowStats");
  sequence_.Enqueue<UiSequenceTimedStep>(ANIM_TIME_SHOW);
  if (arena_result_) {
    QueueXPUpdates();
  } else {
    for (const auto& meter : xp_meters_) meter->SetWithoutProgress();
  }
  std::vector<UiStep> steps = {MakeStatsReveal()};
  if (arena_result_) steps.push_back(MakeRewardsReveal());
  sequence_.Enqueue<UiSequenceGroup>(std::move(steps));
}

void BattleEndPvpScreen::ShowCards() const {
  const auto slots = GetSlots();
  for (size_t i = 0; i < std::min(SLOTS, own_team_.size()); i++) {
    CharacterCardWrapper::OnVisible(slots[i].Card.GetInstance(), own_team_[i].Uid, {});
  }
  const auto opponent_cards = GetOpponentCards();
  for (size_t i = 0; i < std::min(SLOTS, opponent_team_.size()); i++) {
    const TemplateCharacterCardElements& card = opponent_cards[i].GetInstance();
    CharacterCardWrapper::OnVisible(card, opponent_team_[i].Uid, {});
    card.GetTemplateCharacterCardElement().SetAnimatorBool("isLocked", false);
  }
}

UiStep BattleEndPvpScreen::MakeStatsReveal() {
  constexpr size_t kBlock = 4;
  std::deque<UiStep> steps;
  for (size_t i = 0; i + kBlock <= stat_displays_.size(); i += kBlock) {
    std::vector<UiStep> block;
    for (size_t stat = i; stat < i + kBlock; stat++) {
      block.push_back(std::make_shared<UiSequenceTween>(
          ANIM_TIME_COUNTER,
          [display = stat_displays_[stat]](float value) { display.Update(value); },
          stat_displays_[stat].StartValue, stat_displays_[stat].TargetValue, COUNTER_EASE_TYPE));
    }
    steps.push_back(std::make_shared<UiSequenceGroup>(std::move(block)));
    if (i > 0) {
      steps.push_back(std::make_shared<UiSequenceAnimator>(
          ANIM_TIME_SHOW, GetElements().GetBattleEndPvpElement(),
          AnimCommand::SetupTrigger("ShowVictoryPulse")));
    }
  }
  return std::make_shared<UiSequence>(std::move(steps));
}

UiStep BattleEndPvpScreen::MakeRewardsReveal() {
  const TarvoShared::ArenaEndResult& result = *arena_result_;
  std::deque<UiStep> steps = {
      std::make_shared<UiSequenceAnimator>(ANIM_TIME_SHOW, GetElements().GetBattleEndPvpElement(),
                                           AnimCommand::SetupTrigger("ShowTrophies"))};
  const auto count = [](const Ref<ILabel>& label, int32_t from, int32_t gain) -> UiStep {
    const BattleEndStatDisplay display(*label, static_cast<float>(from),
                                       static_cast<float>(from + gain));
    return std::make_shared<UiSequenceTween>(
        ANIM_TIME_COUNTER, [display](float value) { display.Update(value); }, display.StartValue,
        display.TargetValue, COUNTER_EASE_TYPE);
  };
  // A text over each hero to whom the bonus is due, while it is counted.
  const auto add_bonus = [&](UiStep counting, const std::string& text, const auto& is_due) {
    std::vector<UiStep> group = {std::move(counting)};
    const auto slots = GetSlots();
    for (size_t i = 0; i < std::min(SLOTS, own_team_.size()); i++) {
      if (!is_due(i)) continue;
      const auto flyout = std::make_shared<UiSequence>();
      QueueFlyoutText(*flyout, &slots[i].Flyout, &slots[i].FlyoutLabel, text);
      group.push_back(flyout);
    }
    steps.push_back(std::make_shared<UiSequenceGroup>(std::move(group)));
  };

  if (result.TrophiesEarned > 0) steps.push_back(count(trophy_count_, 0, result.TrophiesEarned));
  int32_t counted = 0;
  if (rival_bonus_count_) {
    add_bonus(count(rival_bonus_count_, 0, result.RivalBonusAmountEarned),
              GetText(StringId::RIVAL_REWARDS),
              [&](size_t i) { return IsRival(own_team_[i], opponent_team_); });
    if (rival_bonus_count_ == currency_count_) counted = result.RivalBonusAmountEarned;
  }
  if (currency_count_) {
    add_bonus(count(currency_count_, counted, result.CurrencyEarned),
              GetText(StringId::BONUS_REWARDS), [&](size_t i) { return is_rewarded_[i]; });
  }
  return std::make_shared<UiSequence>(std::move(steps));
}

void BattleEndPvpScreen::OnContinueButtonPressed() {
  SendClientEvent(EventId::HomeLinkChosen, Boxed(ScreenDeepLinkInfo{ScreenTypes::Arena}));
  Analytics::BeginRegion(ProfilerRegionId::ReturnFromPvPLoad);
  GetElements().GetBattleEndPvpElement().SetAnimatorTrigger("HideParticles");
}

}  // namespace Vantor
