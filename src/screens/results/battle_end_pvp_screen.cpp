/*
 * Presents the outcome of an arena match between two teams, with scores, experience and trophies.
 * The battle results are given at construction, but the arena result may arrive later, so all that
 * depends on it is filled in separately, either at the end of the filling or when it comes in.
 * Both teams are kept as lists of fighters that link a hero to its card, meter and bonus flags.
 * The reveal turns the prepared statistics and reward labels into animation steps, and leaves out
 * experience and rewards if there is no arena result.
 */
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

// Stars on both sides make a draw, which is then excluded from the victory: 1 star against 0 wins,
// 1 against 2 is a draw. A missing own result counts as a defeat, and a missing opponent result
// cannot make a draw. Since `is_victory_` reads `is_draw_`, the latter must be declared first.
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
      is_victory_(own_result_ && own_result_->Stars > 0 && !is_draw_) {}

// The first result that is not null is kept and later ones are ignored, so the rewards are not
// added twice. Before the screen is filled, the result is only stored, and `Initialize` picks it
// up.
void BattleEndPvpScreen::SetArenaResult(
    std::shared_ptr<const TarvoShared::ArenaEndResult> arena_result) {
  if (arena_result_ || !arena_result) return;
  arena_result_ = std::move(arena_result);
  if (is_filled_) InitializeElementsFromArenaData();
}

// Filling the screen

void BattleEndPvpScreen::Initialize() {
  SetContinueButton(
      SetUpButton(GetElements().GetBtnContinueTemplate(), GetText(StringId::CONTINUE), nullptr));
  SetUpNames();
  SetUpTeams();
  SetUpStats();
  is_filled_ = true;
  // Must follow `SetUpTeams`, which creates the fighters and meters that the arena data is matched
  // with.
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
  const std::string opponent = opponent_ ? opponent_->OpponentName.value_or("") : "";
  // If the opponent quit, the name is set into a text that says so. Without matchmaking
  // information the name is empty and the picture is left as it is.
  const bool has_left = opponent_result_ && opponent_result_->PlayerQuit;
  elements.GetOpponentNameLabel().SetText(has_left ? GetText(StringId::UI_OPPONENT_LEFT, opponent)
                                                   : opponent);
  if (opponent_) {
    set_avatar(elements.GetProfile1PicTemplate(), opponent_->OpponentAvatar.value_or(""));
  }
}

void BattleEndPvpScreen::SetUpTeams() {
  if (own_result_) {
    for (const auto& stats : TarvoShared::View(own_result_->Stats)) {
      const std::string uid = stats->CharacterUid.value_or("");
      // The character data may be null, in which case the fighter gets a card but no experience
      // meter.
      own_team_.push_back({uid, PlayerMetaUtils::GetCharacterDataIfUnlocked(uid)});
    }
  }
  // The selection from matchmaking is preferred because it carries the character data for the
  // cards. The battle statistics only give the heroes' identifiers, so fighters made from them
  // have no `Data`.
  if (opponent_ && opponent_->OpponentCharacterSelection) {
    for (const auto& character : *opponent_->OpponentCharacterSelection) {
      if (character) opponent_team_.push_back({character->Uid.value_or(""), character});
    }
  } else if (opponent_result_) {
    for (const auto& stats : TarvoShared::View(opponent_result_->Stats)) {
      opponent_team_.push_back({stats->CharacterUid.value_or("")});
    }
  }

  const BattleEndPvpElements& e = GetElements();
  // Both lists must be complete by now, since each team's cards are checked for rivals in the
  // other team.
  SetUpCards(own_team_, opponent_team_,
             {e.GetImgMember1Template(), e.GetImgMember2Template(), e.GetImgMember3Template()});
  SetUpCards(opponent_team_, own_team_,
             {e.GetImgOpponentMember1Template(), e.GetImgOpponentMember2Template(),
              e.GetImgOpponentMember3Template()});
  // The meters belong to the player's own team only. Their places match those of the cards, so the
  // order of these three calls matters.
  SetUpMeter(0, e.GetXpProgressBar1Element(), e.GetXpProgressBarDelta1Element(),
             {.FlyoutElement = &e.GetTextFlyup1Element(),
              .FlyoutLabel = &e.GetTeamCardsTeamMember1Xp1XpBar1TextFlyup1TextFlyupLabel(),
              .LevelLabel = &e.GetLevel1Label(),
              .XpLabel = &e.GetXp1Label()});
  SetUpMeter(1, e.GetXpProgressBar2Element(), e.GetXpProgressBarDelta2Element(),
             {.FlyoutElement = &e.GetTextFlyup2Element(),
              .FlyoutLabel = &e.GetTeamCardsTeamMember2Xp2XpBar2TextFlyup2TextFlyupLabel(),
              .LevelLabel = &e.GetTeamCardsTeamMember2Xp2XpStats3Level3Label(),
              .XpLabel = &e.GetTeamCardsTeamMember2Xp2XpStats3Xp3Label()});
  SetUpMeter(2, e.GetXpProgressBar3Element(), e.GetXpProgressBarDelta3Element(),
             {.FlyoutElement = &e.GetTextFlyup3Element(),
              .FlyoutLabel = &e.GetTeamCardsTeamMember3Xp3XpBar3TextFlyup3TextFlyupLabel(),
              .LevelLabel = &e.GetTeamCardsTeamMember3Xp3XpStats3Level3Label(),
              .XpLabel = &e.GetTeamCardsTeamMember3Xp3XpStats3Xp3Label()});
}

void BattleEndPvpScreen::SetUpCards(std::vector<Fighter>& team, const std::vector<Fighter>& others,
                                    const std::array<CardSlot, TEAM_SIZE>& slots) {
  // Cuts off surplus fighters but never adds any. With two fighters the third slot is hidden, and
  // each fighter that remains has a slot for its card.
  team.resize(std::min(team.size(), TEAM_SIZE));
  for (size_t i = 0; i < slots.size(); i++) slots[i].SetVisible(i < team.size());
  for (size_t i = 0; i < team.size(); i++) {
    Fighter& fighter = team[i];
    fighter.Card = &slots[i].GetInstance();
    // One rival among the others is enough. The flag marks the card here and later decides which
    // heroes get the text for the rival bonus.
    fighter.IsRival = std::ranges::any_of(others, [&](const Fighter& other) {
      return TarvoShared::CharacterStatsUtils::IsValidHeroRival(fighter.Uid, other.Uid);
    });
    CharacterCardWrapper::SetupCoreElements(*fighter.Card, fighter.Uid, fighter.Data.get(),
                                            /*show_power=*/true);
    fighter.Card->GetRivalTopElement().SetVisible(fighter.IsRival);
    fighter.Card->GetRivalTopLabel().SetText(GetText(StringId::MATCH_RIVAL_TAG));
  }
}

void BattleEndPvpScreen::SetUpMeter(size_t place, IElement& bar, IElement& delta_bar,
                                    const XpProgressWrapper::Parts& parts) {
  // A smaller team leaves the remaining meters unused.
  if (place >= own_team_.size()) return;
  Fighter& fighter = own_team_[place];
  // Stored before the check for data, because bonus texts also fly up over fighters who have no
  // meter.
  fighter.Flyout = parts.FlyoutElement;
  fighter.FlyoutLabel = parts.FlyoutLabel;
  if (!fighter.Data) return;
  xp_meters_.push_back(
      std::make_unique<XpProgressWrapper>(bar, &delta_bar, parts, QueueFlyoutText));
  // The raw pointer stays valid when `xp_meters_` grows, since the vector moves only the owning
  // pointers and not the meters.
  fighter.Meter = xp_meters_.back().get();
  // Start and end are the same, so the meter shows the current level without a gain until the
  // arena result supplies one.
  fighter.Meter->SetData(
      {fighter.Data->Level, fighter.Data->Xp, fighter.Data->Level, fighter.Data->Xp});
}

void BattleEndPvpScreen::SetUpStats() {
  const BattleEndPvpElements& elements = GetElements();
  for (ILabel* label : {&elements.GetTeamStat1DescLabel(), &elements.GetOpponentStat1DescLabel()}) {
    label->SetText(GetText(StringId::UNITS_DEFEATED));
  }
  for (ILabel* label : {&elements.GetTeamStat2DescLabel(), &elements.GetOpponentStat2DescLabel()}) {
    label->SetText(GetText(StringId::HEROES_DEFEATED));
  }
  // A missing result is replaced by an empty one, so both columns can be filled in the same way.
  const BattleResult own = own_result_ ? *own_result_ : BattleResult();
  const BattleResult other = opponent_result_ ? *opponent_result_ : BattleResult();
  const std::array<int32_t, 2> units_score = {own.ComputeUnitsScore(), other.ComputeUnitsScore()};

  // `MakeStatsReveal` counts up four numbers at a time, of which the last two are the scores.
  const auto add = [this](ILabel& own_label, ILabel& other_label, std::array<int32_t, 2> from,
                          std::array<int32_t, 2> to) {
    // The order of these entries is that of the reveal: the player's number comes first, then the
    // opponent's.
    stat_displays_.emplace_back(own_label, static_cast<float>(from[0]), static_cast<float>(to[0]));
    stat_displays_.emplace_back(other_label, static_cast<float>(from[1]),
                                static_cast<float>(to[1]));
  };
  add(elements.GetTeamStat1ValueLabel(), elements.GetOpponentStat1ValueLabel(), {},
      {own.UnitsDefeated, other.UnitsDefeated});
  // The score label is used twice. With a units score of 5 and a total of 8, it counts from 0 to 5
  // along with the defeated units, then from 5 to 8 along with the defeated heroes. Moving one of
  // these calls would mix up the blocks of four.
  add(elements.GetTeamStat3ValueLabel(), elements.GetOpponentStat3ValueLabel(), {}, units_score);
  add(elements.GetTeamStat2ValueLabel(), elements.GetOpponentStat2ValueLabel(), {},
      {own.PlayerUnitsDefeated, other.PlayerUnitsDefeated});
  add(elements.GetTeamStat3ValueLabel(), elements.GetOpponentStat3ValueLabel(), units_score,
      {own.ComputeTotalScore(), other.ComputeTotalScore()});
}

// Requires `arena_result_` and the teams. Runs once per screen, and leaves behind the reward
// labels that `MakeRewardsReveal` counts up.
void BattleEndPvpScreen::InitializeElementsFromArenaData() {
  const TarvoShared::ArenaEndResult& result = *arena_result_;
  for (const auto& gain : TarvoShared::View(result.CharacterUpdates)) {
    const auto fighter =
        std::ranges::find(own_team_, TarvoShared::View(gain->CharacterUid), &Fighter::Uid);
    // A gain for a hero who is not in the team is logged and skipped; the others are still
    // applied.
    if (fighter == own_team_.end()) {
      Debug::LogInfo(
          "BattleEndPvpScreen: arenaResult.CharacterUpdates does not match characterRewardFlags");
      continue;
    }
    // Set even if the fighter has no meter, since the text for the bonus does not depend on one.
    fighter->HasBonus = gain->RewardEligible;
    if (fighter->Meter) {
      fighter->Meter->SetData({gain->FromLevel, gain->FromXp, gain->ToLevel, gain->ToXp});
    } else {
      Debug::LogInfo("BattleEndPvpScreen: arenaResult.CharacterUpdates does not match meterCount");
    }
  }

  ILabel& title = GetElements().GetRewardTitleLabel();
  // Lost trophies are no reward.
  title.SetVisible(result.TrophiesEarned >= 0 || result.IsBeyondLimit);
  if (result.IsBeyondLimit) title.SetText(GetText(StringId::WIN_BEYOND_LIMIT));
  IListBox& rewards = GetElements().GetBattleRewardsListBox();
  // The row for trophies is added for every arena result, even for a loss, so `MakeRewardsReveal`
  // can rely on this label. The two other labels may stay null.
  trophy_count_ =
      &AddRewardItem(rewards, GetText(StringId::TROPHIES), "IconTrophy").GetRewardCountLabel();
  const std::string_view currency = Get(GameConstants::PVP_REWARD_UID);
  if (!currency.empty() && result.CurrencyEarned > 0) {
    currency_count_ = &AddRewardItem(rewards, currency).GetRewardCountLabel();
  }
  const std::string bonus = result.RivalBonusUidEarned.value_or("");
  if (bonus.empty() || result.RivalBonusAmountEarned <= 0) return;
  // A bonus in the arena currency shares that currency's label instead of getting a second row.
  // `MakeRewardsReveal` recognises this case by comparing the two pointers.
  rival_bonus_count_ =
      bonus == currency ? currency_count_ : &AddRewardItem(rewards, bonus).GetRewardCountLabel();
}

// The reveal

void BattleEndPvpScreen::StartAnimations() {
  ShowCards();
  IElement& screen = GetElements().GetBattleEndPvpElement();
  screen.SetAnimatorTrigger(ANIMATION_TRIGGER_SHOW);
  screen.SetAnimatorBool("Victory", is_victory_);
  // Needs a flag of its own because a draw is neither a victory nor a defeat.
  screen.SetAnimatorBool("Defeat", !is_victory_ && !is_draw_);
  screen.SetAnimatorTrigger("ShowStats");
  sequence_.Enqueue<UiSequenceTimedStep>(ANIM_TIME_SHOW);
  if (arena_result_) {
    QueueXPUpdates();
  } else {
    // Without an arena result there is no gain to play, so the meters are set to their plain
    // state.
    for (const auto& meter : xp_meters_) meter->SetWithoutProgress();
  }
  // Statistics and rewards form one group, so they are revealed side by side, while the steps
  // within each of them follow one another.
  std::vector<UiStep> steps = {MakeStatsReveal()};
  if (arena_result_) steps.push_back(MakeRewardsReveal());
  sequence_.Enqueue<UiSequenceGroup>(std::move(steps));
}

void BattleEndPvpScreen::ShowCards() const {
  for (const Fighter& fighter : own_team_) {
    CharacterCardWrapper::OnVisible(*fighter.Card, fighter.Uid, {});
  }
  for (const Fighter& fighter : opponent_team_) {
    CharacterCardWrapper::OnVisible(*fighter.Card, fighter.Uid, {});
    // The opponent's heroes may be locked for this player, but their cards must not look locked
    // here.
    fighter.Card->GetTemplateCharacterCardElement().SetAnimatorBool("isLocked", false);
  }
}

UiStep BattleEndPvpScreen::MakeStatsReveal() {
  constexpr size_t kBlock = 4;
  std::deque<UiStep> steps;
  // Four numbers form a block that counts up together. With eight displays, `i` takes the values 0
  // and 4; an incomplete block at the end would be left out.
  for (size_t i = 0; i + kBlock <= stat_displays_.size(); i += kBlock) {
    std::vector<UiStep> block;
    for (size_t stat = i; stat < i + kBlock; stat++) {
      block.push_back(std::make_shared<UiSequenceTween>(
          ANIM_TIME_COUNTER,
          [display = stat_displays_[stat]](float value) { display.Update(value); },
          stat_displays_[stat].StartValue, stat_displays_[stat].TargetValue, COUNTER_EASE_TYPE));
    }
    steps.push_back(std::make_shared<UiSequenceGroup>(std::move(block)));
    // The pulse follows each block but the first: with two blocks, it plays once the total scores
    // have been reached.
    if (i > 0) {
      steps.push_back(std::make_shared<UiSequenceAnimator>(
          ANIM_TIME_SHOW, GetElements().GetBattleEndPvpElement(),
          AnimCommand::SetupTrigger("ShowVictoryPulse")));
    }
  }
  return std::make_shared<UiSequence>(std::move(steps));
}

// Requires that `InitializeElementsFromArenaData` has run, since it reads the arena result and the
// label for trophies without a check.
UiStep BattleEndPvpScreen::MakeRewardsReveal() {
  const TarvoShared::ArenaEndResult& result = *arena_result_;
  std::deque<UiStep> steps = {
      std::make_shared<UiSequenceAnimator>(ANIM_TIME_SHOW, GetElements().GetBattleEndPvpElement(),
                                           AnimCommand::SetupTrigger("ShowTrophies"))};
  // While a bonus is counted up, shows `text` over each hero who gets it.
  const auto add_bonus = [&](UiStep counting, const std::string& text, bool Fighter::*is_due) {
    // The count and the texts share a group, so they play together. `is_due` selects the flag to
    // test, which lets rival and eligibility bonuses use the same code.
    std::vector<UiStep> group = {std::move(counting)};
    for (const Fighter& fighter : own_team_) {
      if (!(fighter.*is_due)) continue;
      const auto flyout = std::make_shared<UiSequence>();
      QueueFlyoutText(*flyout, fighter.Flyout.Get(), fighter.FlyoutLabel.Get(), text);
      group.push_back(flyout);
    }
    steps.push_back(std::make_shared<UiSequenceGroup>(std::move(group)));
  };

  // The target may be negative, in which case the label counts down from 0.
  steps.push_back(MakeCount(*trophy_count_, 0, result.TrophiesEarned));
  int32_t counted = 0;
  if (rival_bonus_count_) {
    add_bonus(MakeCount(*rival_bonus_count_, 0, result.RivalBonusAmountEarned),
              GetText(StringId::RIVAL_REWARDS), &Fighter::IsRival);
    // With a shared label, the second count goes on where the first one stopped. For a rival bonus
    // of 20 and earned currency of 120, it runs from 0 to 20, then from 20 to 120. With separate
    // labels, both start at 0.
    if (rival_bonus_count_ == currency_count_) counted = result.RivalBonusAmountEarned;
  }
  if (currency_count_) {
    add_bonus(MakeCount(*currency_count_, counted, result.CurrencyEarned),
              GetText(StringId::BONUS_REWARDS), &Fighter::HasBonus);
  }
  return std::make_shared<UiSequence>(std::move(steps));
}

void BattleEndPvpScreen::OnContinueButtonPressed() {
  // Every match leads back to the arena, whatever its outcome, so the link needs no place in the
  // campaign.
  SendClientEvent(EventId::HomeLinkChosen, Boxed(ScreenDeepLinkInfo{ScreenTypes::Arena}));
  Analytics::BeginRegion(ProfilerRegionId::ReturnFromPvPLoad);
  GetElements().GetBattleEndPvpElement().SetAnimatorTrigger("HideParticles");
}

}  // namespace Vantor
