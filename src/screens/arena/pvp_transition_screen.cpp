/*
 * Searches for an arena opponent, shows the progress of the search and hands over to the battle.
 * FindMatchAndPlayMission starts the search, StartBattle and EnterBattle follow when a match is
 * found, and EndSearch takes everything back after a cancellation or failure; stage_ records how
 * far this has come. The lobby can have a battle prepared beforehand, which EnterBattle uses if
 * its map fits the match. The match manager is replaced when a search ends or its battle begins,
 * so that the next search starts with fresh match info. What the player sees follows its own timer
 * and may lag behind the stage.
 */
#include "screens/arena/pvp_transition_screen.h"

#include <algorithm>
#include <utility>

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "backend/results/battle_results.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/string_id.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/battle_match_manager.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/character_stats.h"
#include "screens/base/alert_screen.h"
#include "screens/base/spinner_manager.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/progress_meters.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

PvPTransitionScreen::PvPTransitionScreen()
    : battle_match_manager_(std::make_shared<BattleMatchManager>()) {
  // Registered on construction and not on loading, since a search can already run before the
  // screen has its elements.
  events_.OnClient(EventId::GameReloadStarted, [this] { battle_match_manager_->Cleanup(); });
  events_.OnClient(EventId::ArenaFindMatchAutoBooted, [this] {
    Debug::LogWarning("AutoBoot called for playerId=" + PlayerCommandUtils::GetPlayerId());
    Stop();
  });
  events_.OnClient(EventId::OpponentAwaited, [this] { WaitForOpponent(); });
  // Closes the screen after any battle, even one that has never begun.
  events_.OnClient(EventId::WipeOutStarted, [this] {
    // The screen is kept, because the next search uses it again.
    if (IsOpen()) Close(/*destroy=*/false);
  });
}

PvPTransitionScreen::~PvPTransitionScreen() = default;

void PvPTransitionScreen::OnGameScreenLoaded() {
  const MatchmakingElements& elements = GetElements();
  IButton& cancel = SetUpButton(elements.GetBtnCancelTemplate(),
                                GetText(StringId::MATCHMAKING_CANCEL_BUTTON), {});
  // Assigned after SetUpButton has returned, because the handler needs the button itself. It
  // disables the button so that the cancellation is sent once; ShowFindingOpponentState enables it
  // again for the next search.
  cancel.OnClick = [this, &cancel] {
    cancel.SetEnabled(false);
    SendClientEvent(EventId::ArenaFindMatchCancelButtonClicked);
    Stop();
  };
  GetMappedElements()->AddScriptableElement("cancelBtn", &cancel);
  elements.GetVersusLabel().SetText(GetText(StringId::VS));
  loading_bar_ = std::make_unique<SequencedProgressMeter>(elements.GetLoadingBarTemplate());

  // Each event animates the bar up to the mark of the step that comes next, so the bar keeps
  // moving while that step is still going on. The last event fills it completely.
  events_.OnClient(EventId::BattleStateEntered,
                   [this] { FillLoadingBar(0, LOAD_PROGRESS_CONNECTED); });
  events_.OnClient(EventId::BattleConnected,
                   [this] { FillLoadingBar(LOAD_PROGRESS_CONNECTED, LOAD_PROGRESS_MAP_ASSETS); });
  events_.OnClient(EventId::BattleMapAssetsLoaded,
                   [this] { FillLoadingBar(LOAD_PROGRESS_MAP_ASSETS, LOAD_PROGRESS_READY); });
  events_.OnClient(EventId::BattleStateReadied, [this] { FillLoadingBar(1, 1); });
}

void PvPTransitionScreen::OnVisibilityChanged() {
  if (!IsVisible()) return OnHidden();
  // The home's atlases may be unloaded while this screen stays.
  for (const char* name :
       {AtlasName::SHARED_UNCOMPRESSED, AtlasName::STATUS_UNCOMPRESSED, AtlasName::CHARACTERS}) {
    atlases_.push_back(GameService::Get().AtlasManager->LoadAtlas(name, {}));
  }
  IElement& animator = GetElements().GetMatchmakingElement();
  // The previous wait for an opponent set this trigger, and a leftover one could hide the
  // background of the new search.
  animator.ResetAnimatorTrigger("HideBg");
  for (const char* trigger : {"reset", "ResetBg", "HideLoadingBar", "ConnectionOff"}) {
    animator.SetAnimatorTrigger(trigger);
  }
  GetElements().GetConnectionMessageElement().SetVisible(false);
  connection_.emplace(GetElements());
  // Holds back the state of waiting for the opponent until ShowTransitionScreen(false) reports
  // that the transition is over.
  is_transition_finished_ = false;
  GetElements().GetMapNameLabel().SetText(GetText(Format("name_{0}", GetMapId())));
  UpdateUserInfo();
  loading_bar_->OnReady();
  GameService::Get().SpinnerManager->UpdateSpinner(
      GetElements().GetSpinnerElement().GetLocalWorldPosition(), /*show_scrim=*/false);
  ShowFindingOpponentState();
}

// Undoes what showing the screen and its stages have set up. The timer and the frame updates have
// to stop here, since their callbacks work on the elements of a visible screen.
void PvPTransitionScreen::OnHidden() {
  connection_.reset();
  atlases_.clear();
  state_timer_.Stop();
  frames_.Stop();
  sequence_.Clear();
  GameService::Get().SpinnerManager->ResetSpinner();
  ToggleSpinner(false);
}

// The search

std::string PvPTransitionScreen::GetMapId() {
  // A map set by the user goes before the daily map. The search and the prepared battle both ask
  // here, and so agree on the map.
  const Settings& settings = Settings::GetInstance();
  return settings.IsUserDefined("ArenaMapId") ? settings.ArenaMapId
                                              : PlayerMetaUtils::GetCurrentMapId();
}

std::shared_ptr<BattleState> PvPTransitionScreen::CreateBattleState() const {
  // The state shares this object with the manager and therefore sees what the search writes into
  // it later. That is also why a prepared battle can't outlive its manager's search.
  const std::shared_ptr<BattleMatchInfo>& match = battle_match_manager_->GetMatchInfo();
  // Once a match is found, its map is fixed.
  if (match->Room.empty()) match->MapId = GetMapId();
  return std::make_shared<BattleState>(VantorGameMode::ArenaPvP, match, "");
}

// During a search the prepared battle is left alone, because EnterBattle is going to take it.
void PvPTransitionScreen::PrepareBattleAssets() {
  if (IsSearchStarted()) return;
  battle_preparation_.StartBattlePreparation([this] { return CreateBattleState(); });
}

// The lobby calls this when it hides, which also happens when the search screen replaces it. In
// that case the prepared battle must survive for EnterBattle.
void PvPTransitionScreen::DropBattleAssets() {
  if (!IsSearchStarted()) battle_preparation_.CleanupBattlePreparation();
}

void PvPTransitionScreen::FindMatchAndPlayMission(std::vector<std::string> characters,
                                                  std::string squad) {
  // Set before anything else, so that the lobby's calls to prepare or drop a battle have no effect
  // from here on.
  stage_ = Stage::Searching;
  const TarvoClient* client = TarvoClient::GetInstance();
  if (!client || !client->IsInitialized()) {
    // Delayed, since the caller opens this screen after starting the search.
    return search_failure_.Start(0, [this] { EndSearch(); });
  }
  battle_match_manager_->StartSearch(
      [this] { StartBattle(); },
      [this](const TarvoShared::FindMatchResult& result) { OnGetMatchResult(result); },
      std::move(characters), std::move(squad), GetMapId());
}

// Starts a search without the lobby's sub views, using the stored heroes and squad.
void PvPTransitionScreen::SetupDeepLink() {
  FindMatchAndPlayMission(PlayerMetaUtils::GetCharacterSelection(),
                          PlayerMetaUtils::GetSquadSelection());
}

// A positive wait time means that the player is still in another battle; the alert counts it down,
// and the search ends. A result without a wait or a cancellation leaves the search as it is, since
// a found match is reported separately through StartBattle.
void PvPTransitionScreen::OnGetMatchResult(const TarvoShared::FindMatchResult& result) {
  if (result.WaitTime > 0) {
    AlertScreen::ShowModal(GetText(StringId::BATTLE_ERROR_ALREADY_IN_BATTLE_TITLE),
                           GetText(StringId::BATTLE_ERROR_ALREADY_IN_BATTLE_DESC),
                           GetText(StringId::OK))
        ->SetCountdownTimer(result.WaitTime);
  }
  TellOfMissedDefeat();
  if (result.WasCancelled || result.WaitTime > 0) EndSearch();
}

void PvPTransitionScreen::TellOfMissedDefeat() {
  const auto& account = GameService::Get().TarvoContext;
  // Taking the defeat out of the account makes sure that the player is told of it only once.
  // Without an account there is nothing to tell.
  const auto defeat = account ? std::exchange(account->MissedDefeat, nullptr) : nullptr;
  if (!defeat) return;
  const Lang& lang = Service::GetLang();
  AlertScreen::ShowModal(lang.Get(StringId::BATTLE_ERROR_DISCONNECTED_TITLE),
                         lang.Get(StringId::BATTLE_LOST_WHILE_AWAY, defeat->TrophiesEarned));
}

void PvPTransitionScreen::EndSearch() {
  // The prepared battle uses the match info of the old search.
  battle_preparation_.CleanupBattlePreparation();
  battle_match_manager_ = std::make_shared<BattleMatchManager>();
  ToggleSpinner(false);
  // The cleanup above happens in any case, but the event is sent only if a search was under way,
  // so a second call doesn't report another cancellation.
  if (!IsSearchStarted()) return;
  stage_ = Stage::None;
  SendClientEvent(EventId::ArenaFindMatchCancellationSucceeded);
}

void PvPTransitionScreen::StartBattle() {
  stage_ = Stage::Found;
  SendClientEvent(EventId::ArenaOpponentInfoReceived, GetMatchInfo());
  Analytics::EndRegionDelayed(ProfilerRegionId::PvPMatchmakingLoad);
  ShowOpponentFoundState();
  // A match can be found while the game is still moving to the home. The battle then waits for the
  // end of that transition, and the handler removes itself first, so that a later wipe doesn't
  // enter a battle again.
  if (!GameService::Get().StateTransitioner->IsTransitioning()) return EnterBattle();
  home_arrival_.OnClient(EventId::WipeInFinished, [this] {
    home_arrival_.Clear();
    EnterBattle();
  });
}

void PvPTransitionScreen::EnterBattle() {
  std::shared_ptr<BattleState> state = battle_preparation_.TakeBattleState();
  // The prepared battle is used only if it was made for the map of the match. If it was prepared
  // for map a and the match takes place on map b, a new state is created.
  if (!state || state->GetMapCmsId() != GetMatchInfo().MapId) state = CreateBattleState();
  // Set before the transition starts, so that it can't overwrite the later stage of waiting for
  // the opponent.
  stage_ = Stage::LoadingBattle;
  GameService::Get().StateTransitioner->TransitionToState(std::move(state), {},
                                                          /*is_wipe_suppressed=*/true);
  // The next search needs its own match info.
  battle_match_manager_ = std::make_shared<BattleMatchManager>();
}

// Only asks the manager to stop. The stage changes when the cancelled result reaches
// OnGetMatchResult, and the spinner covers the time until then.
void PvPTransitionScreen::Stop() {
  battle_match_manager_->Stop();
  ToggleSpinner(true);
}

// Cancels only a running search, and not for players who are still in their first tutorial. The
// result is true even if the press has no effect, for example once a match is found.
bool PvPTransitionScreen::OnBackButton() {
  if (stage_ == Stage::Searching && PlayerMetaUtils::HasCompletedFue()) {
    SendClientEvent(EventId::ArenaFindMatchForceCancelled);
    Stop();
  }
  return true;
}

// The stages on the screen

void PvPTransitionScreen::ShowFindingOpponentState() {
  const MatchmakingElements& elements = GetElements();
  elements.GetMatchmakingElement().SetAnimatorTrigger("loading");
  elements.GetStatusLabel().SetText(GetText(StringId::MATCH_SEARCHING_FOR_OPPONENT));
  elements.GetBtnCancelTemplate().SetVisible(true);
  // A cancellation of the previous search has left the button disabled.
  GetButton(elements.GetBtnCancelTemplate().GetInstance()).SetEnabled(true);
  ToggleSpinner(true);
}

void PvPTransitionScreen::ShowOpponentFoundState() {
  ToggleSpinner(false);
  // A match can be found before the screen has its elements; then there is nothing to update.
  if (!IsInstantiated()) return;
  GetElements().GetBtnCancelTemplate().SetVisible(false);
  GetElements().GetStatusLabel().SetText(GetText(StringId::MATCH_OPPONENT_FOUND));
  // Shows the opponent at once, since the battle may start soon.
  GetElements().GetMatchmakingElement().SetAnimatorTrigger("start");
  UpdateOpponentInfo();
  state_timer_.Start(OPPONENT_FOUND_STATE_TIME, [this] { ShowLoadingBattleState(); });
}

void PvPTransitionScreen::ShowLoadingBattleState() {
  const MatchmakingElements& elements = GetElements();
  elements.GetMatchmakingElement().SetAnimatorTrigger("ShowLoadingBar");
  elements.GetStatusLabel().SetText(GetText(StringId::MATCH_LOADING_BATTLE));
  // The frames drive the animations of the loading bar, so the ones queued before this point begin
  // to move only now.
  frames_.Start([this](float dt) { sequence_.OnUpdate(dt); });
  // The battle may have become ready while the opponent was being introduced. The wait was held
  // back then, and is shown now.
  TryShowWaitingForOpponentState();
}

void PvPTransitionScreen::WaitForOpponent() {
  stage_ = Stage::WaitingForOpponent;
  TryShowWaitingForOpponentState();
}

void PvPTransitionScreen::ShowTransitionScreen(bool show) {
  is_transition_finished_ = !show;
  TryShowWaitingForOpponentState();
}

// The conditions can come true in any order, so each step that changes one of them calls this
// again: WaitForOpponent for the stage, ShowTransitionScreen for the transition, and
// ShowLoadingBattleState for the timer.
void PvPTransitionScreen::TryShowWaitingForOpponentState() {
  // Even if the battle loads quickly, the opponent is shown for a moment.
  if (stage_ != Stage::WaitingForOpponent || !is_transition_finished_ || !IsVisible() ||
      state_timer_.IsRunning()) {
    return;
  }
  IElement& animator = GetElements().GetMatchmakingElement();
  animator.ResetAnimatorTrigger("ResetBg");
  for (const char* trigger : {"HideBg", "HideLoadingBar", "ConnectionOff"}) {
    animator.SetAnimatorTrigger(trigger);
  }
  // The text appears only after some patience, so an opponent who is ready soon causes no message.
  // While this timer runs, further calls return early and don't restart it.
  state_timer_.Start(OPPONENT_PATIENCE, [this] {
    GetElements().GetStatusLabel().SetText(GetText(StringId::MATCH_WAITING_FOR_OPPONENT));
  });
  frames_.Stop();
}

void PvPTransitionScreen::FillLoadingBar(float from, float to) {
  if (!IsVisible()) return;
  // The previous stretch is ended first, so that a battle that loads quickly doesn't pile up
  // animations behind the real progress.
  sequence_.End();
  loading_bar_->Initialize(from, to, /*skip_fill_animation=*/false);
  sequence_.Enqueue(loading_bar_->GetSequence());
}

// Serves the player as well as the opponent. Without a squad the name stays blank and the generic
// picture is shown.
static void SetupSquad(std::string_view squad, ILabel& label,
                       ITemplate<TemplateSquadPortraitElements> portrait) {
  label.SetText(squad.empty() ? "" : Service::GetLang().Get(Format("name_{0}", squad)));
  UIUtils::SetSprite(
      squad.empty() ? CharacterCardWrapper::SPRITE_GENERIC_CHARACTER
                    : Service::GetContentDatabase().GetString(squad, SquadsColumnId::AssetName, ""),
      portrait.GetInstance().GetSquadPortraitImage(),
      CharacterCardWrapper::SPRITE_GENERIC_CHARACTER);
}

void PvPTransitionScreen::UpdateUserInfo() const {
  const MatchmakingElements& elements = GetElements();
  elements.GetProfile1NameLabel().SetText(PlayerMetaUtils::GetName());
  ArenaClientUtils::SetAvatar(
      PlayerMetaUtils::GetCurrentAvatar(),
      elements.GetProfile1PicTemplate().GetInstance().GetProfilePicPicBgCellPicImage());
  elements.GetSrcTeamPlayer1ListBox().ClearItems(/*destroy=*/true);
  for (const std::string& uid : PlayerMetaUtils::GetCharacterSelection()) {
    // A selected hero without data among the unlocked ones gets no card.
    const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(uid);
    if (character) AddCharacterCard(elements.GetSrcTeamPlayer1ListBox(), *character);
  }
  SetupSquad(PlayerMetaUtils::GetSquadSelection(), elements.GetSquadPlayerNameLabel(),
             elements.GetSquadPlayerPicTemplate());
}

void PvPTransitionScreen::UpdateOpponentInfo() const {
  const MatchmakingElements& elements = GetElements();
  // Written again, because the map of the match may differ from the one shown when the screen
  // opened.
  elements.GetMapNameLabel().SetText(GetText(Format("name_{0}", GetMatchInfo().MapId)));
  IListBox& team = elements.GetSrcTeamPlayer2ListBox();
  team.ClearItems(/*destroy=*/true);
  ISpriteImage& avatar =
      elements.GetProfile2PicTemplate().GetInstance().GetProfilePicPicBgCellPicImage();
  const auto& opponent = GetMatchInfo().OpponentInfo;
  elements.GetProfile2NameLabel().SetText(opponent ? GetMatchInfo().GetOpponentName() : "");
  SetupSquad(opponent ? TarvoShared::View(opponent->OpponentSquadSelection) : "",
             elements.GetSquadOpponentNameLabel(), elements.GetSquadOpponentPicTemplate());
  // Set before the check for an opponent, so that the avatar of the previous one doesn't remain if
  // there is no info.
  UIUtils::SetSprite(CharacterCardWrapper::SPRITE_GENERIC_CHARACTER, avatar);
  if (!opponent) return;
  ArenaClientUtils::SetAvatar(TarvoShared::View(opponent->OpponentAvatar), avatar);

  TarvoShared::TextList own;
  for (const std::string& uid : PlayerMetaUtils::GetCharacterSelection()) own.emplace_back(uid);
  TarvoShared::TextList others;
  if (opponent->OpponentCharacterSelection) {
    for (const auto& character : *opponent->OpponentCharacterSelection) {
      if (!character || !character->Uid) continue;
      AddCharacterCard(team, *character);
      others.emplace_back(*character->Uid);
    }
  }
  // Rivalries are compared crosswise: the player's cards against the opponent's heroes, and the
  // opponent's cards against the player's. Both lists of ids must be complete before this loop,
  // which is why the cards are marked only here.
  for (const auto& [list, rivals] :
       {std::pair(&elements.GetSrcTeamPlayer1ListBox(), &others), std::pair(&team, &own)}) {
    for (int i = 0; i < list->GetItemCount(); i++) {
      const auto& card = *list->GetItem<TemplateCharacterCardElements>(i);
      card.GetRivalElement().SetVisible(TarvoShared::CharacterStatsUtils::HasHeroRivalry(
          {std::any_cast<const std::string&>(card.Tag)}, *rivals));
    }
  }
}

void PvPTransitionScreen::AddCharacterCard(IListBox& team,
                                           const TarvoShared::CharacterData& character) const {
  auto& card = team.CreateItem(card_template_);
  // UpdateOpponentInfo reads the id back from the tag as a std::string. A value of another type
  // would make that cast throw.
  card.Tag = *character.Uid;
  card.GetRivalLabel().SetText(GetText(StringId::MATCH_RIVAL_TAG));
  CharacterCardWrapper::SetupCoreElements(card, *character.Uid, &character, /*show_power=*/false);
}

void PvPTransitionScreen::ToggleSpinner(bool show) {
  // Several paths may hide the spinner, such as EndSearch followed by OnHidden. Acting only on a
  // change keeps the calls to the shared manager in pairs.
  if (std::exchange(is_spinner_showing_, show) == show) return;
  SpinnerManager& spinner = *GameService::Get().SpinnerManager;
  show ? spinner.ShowSpinner() : spinner.HideSpinner();
}

// The reference belongs to the current manager, so it shouldn't be kept beyond EndSearch or
// EnterBattle, which replace it.
BattleMatchInfo& PvPTransitionScreen::GetMatchInfo() const {
  return *battle_match_manager_->GetMatchInfo();
}

}  // namespace Vantor
