#include "battle/flow/arena_bot_manager.h"

#include "battle/network/battle_network_manager.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/live_sheets.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "match/battle_match_info.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"

namespace Vantor {

ArenaBotManager::ArenaBotManager(const BattleMatchInfo& match, BattleNetworkManager& network)
    : bot_level_(match.BotLevel) {
  Init(match.OpponentInfo.get(), network);
}

void ArenaBotManager::Init(const TarvoShared::OpponentMatchmakingInfoResult* opponent,
                           BattleNetworkManager& network) {
  if (!opponent) return Debug::LogWarning("No Info to generate Bot opponent!");
  {
    const SimScope scope(NetworkManager::IsAuthoritativeSim(/*is_client_sim=*/false));
    events_.OnSim(EventId::PlayerBotReady, [this](Entity& hero) { SetUpAI(hero); });
    events_.OnSim(EventId::CharacterSetupFinished, [this](Entity& entity) {
      const bool is_troop = EntityTagUtils::HasTag(entity, EntityTagUtils::TROOP_TAG);
      if (is_troop && !CharacterUtils::IsPlayer(entity)) SetUpAI(entity);
    });
  }

  BattlePlayerSelectionInfo bot;
  bot.PlayerName = opponent->OpponentName.value_or("");
  bot.Characters = opponent->OpponentCharacterSelection.value_or(bot.Characters);
  bot.Squad = opponent->OpponentSquadSelection.value_or("");
  std::erase(bot.Characters, nullptr);
  if (bot.Characters.empty()) return Debug::LogError("Unable to load tag team data for bots");
  if (bot.Squad.empty()) return Debug::LogError("Unable to load squad for bots");
  network.GetPlayers().AddBot(std::move(bot));
}

std::string_view ArenaBotManager::GetPvPBotTypeUidForLevel(int bot_level) {
  for (const Row& bot : Service::GetContentDatabase().GetRows(SheetId::PvPBots)) {
    if (bot.GetInt(PvPBotsColumnId::BotLevel) == bot_level) return bot.GetUid();
  }
  return "";
}

/// The column with the suffix of the character's behaviour tree.
static Column GetBotBehaviorColumn(const Entity& character) {
  if (!EntityTagUtils::HasTag(character, EntityTagUtils::TROOP_TAG)) {
    return PvPBotsColumnId::EnemyBotBehavior;
  }
  const char team = CharacterUtils::GetTeam(character);
  for (const PlayerManagerComponent* player : PlayerManagerComponent::GetAll()) {
    // In a match, only bots have no id.
    if (player->GetPlayerTeam() == team && player->PlayerId.empty()) {
      return PvPBotsColumnId::EnemyTroopBehavior;
    }
  }
  return PvPBotsColumnId::PlayerTroopBehavior;
}

std::string ArenaBotManager::GetBehaviorUid(const Entity& character, int bot_level) {
  const ContentDatabase& content = Service::GetContentDatabase();
  std::string uid(content.GetString(character.Get<CharacterComponent>()->CharacterUid,
                                    CharactersColumnId::BehaviorUid, ""));
  const std::string_view bot = GetPvPBotTypeUidForLevel(bot_level);
  if (!bot.empty()) uid += content.GetString(bot, GetBotBehaviorColumn(character), "");
  return uid;
}

void ArenaBotManager::SetUpAI(Entity& character) const {
  if (!character.Has<CharacterComponent>()) {
    return Debug::LogErrorFormat(
        "Unable to Set Bot Behavior on an Entity without a Character Component! {0}", character);
  }
  CharacterSimLoader::SetUpAI(character, GetBehaviorUid(character, bot_level_));
}

}  // namespace Vantor
