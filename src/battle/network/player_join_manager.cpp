/*
 * Takes players into a match on the server, and holds the client's side of that exchange. A
 * connection waits in `joining_` until its id arrives; `OnPlayerId` then checks the id and finds
 * the selection, either in the battle's own list or by a request to the backend. Both ways, and
 * `AddBot`, end in `Join`, which assigns number and team, stores the player, tells the clients and
 * spawns the heroes. Entries stay in `players_` after a player leaves, and numbers, free places
 * and pointers rely on that.
 */
#include "battle/network/player_join_manager.h"

#include <algorithm>
#include <array>

#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "backend/results/battle_results.h"
#include "battle/flow/battle_manager.h"
#include "battle/network/battle_command_utils.h"
#include "battle/network/battle_network_manager.h"
#include "content/configs/constants.h"
#include "content/configs/revision_info.h"
#include "content/configs/settings.h"
#include "content/schema/sheet_id.h"
#include "core/logging/debug.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/mission_loader.h"
#include "match/battle_match_info.h"
#include "network/behaviors/behavior_sets.h"
#include "network/replication/network_client.h"
#include "network/replication/network_server.h"
#include "network/replication/network_utils.h"
#include "network/transport/network_transport.h"
#include "network/wire/network_reader.h"
#include "network/wire/network_writer.h"

namespace Vantor {
namespace {

// Clients send the first of these messages; the other two go from the server to clients.
constexpr MsgType kPlayerId{1000};
constexpr MsgType kPlayerSelection{1001};
constexpr MsgType kServerVersion{1002};

struct TextMessage {
  std::string Text;
  static constexpr std::tuple WIRE_FIELDS{&TextMessage::Text};
};

/// A player's squad and heroes.
struct SelectionMessage {
  // Only a reference, so the message must be written while the player's entry exists. The
  // characters must not be null, since `WriteTo` dereferences each.
  const BattlePlayerSelectionInfo& Selection;

  void WriteTo(NetworkWriter& writer) const {
    writer.Write(Selection.Squad);
    writer.WritePackedUInt32(static_cast<uint32_t>(Selection.Characters.size()));
    for (const auto& character : Selection.Characters) writer.Write(character->Uid.value_or(""));
  }
};

/// Whether the transport has verified the player's id; false once he has left. The player of this
/// device needs no proof.
bool IsProven(const NetworkConnection& conn, const std::string& player_id) {
  const auto& transport = NetworkTransport::GetNetTransport();
  // A negative connection id stands for the player of this device; other ids are looked up in the
  // transport.
  const bool is_here = conn.GetConnectionId() < 0;
  return is_here || (transport && transport->GetProvenId(conn.GetConnectionId()) == player_id);
}

/// The name for a player who has none, depending on the side.
std::string GetPlaceholderName(char team, int player_number) {
  constexpr std::array<const char*, 3> kTeamA = {"Alder", "Birch", "Cedar"};
  constexpr std::array<const char*, 3> kTeamB = {"Moss", "Nettle", "Osier"};
  // Numbers 0 and 1 share place 0, 2 and 3 share place 1, and 6 wraps around to 0. Two players
  // with the same place are on different teams, so they get names from different lists. Number 4
  // gives place 2: "Cedar" or "Osier".
  const auto place = static_cast<size_t>(player_number / 2) % kTeamA.size();
  return team == Constants::TEAM_A ? kTeamA[place] : kTeamB[place];
}

}  // namespace

std::string BattlePlayerInfo::ToString() const {
  return Format("PlayerNumber:{0} Id:{1} Characters:{2} Squad:{3}", PlayerNumber, PlayerId,
                PlayerJoinManager::FormatCharacterSelection(*this), Squad.empty() ? "null" : Squad);
}

std::string PlayerJoinManager::FormatCharacterSelection(
    const BattlePlayerSelectionInfo& selection) {
  std::string uids;
  for (const auto& character : selection.Characters) {
    if (!uids.empty()) uids += ",";
    uids += character->Uid.value_or("");
  }
  return uids;
}

const BattlePlayerInfo* PlayerJoinManager::GetPlayer(int player_number) const {
  const auto found = std::ranges::find(players_, player_number, &BattlePlayerInfo::PlayerNumber);
  return found != players_.end() ? &*found : nullptr;
}

int PlayerJoinManager::GetPlayerCount() const {
  return static_cast<int>(std::ranges::count_if(players_, [](const BattlePlayerInfo& player) {
    // Bots are tested first, because they have no connection to ask.
    return player.IsBotControlled() || !player.Connection->IsClosed();
  }));
}

bool PlayerJoinManager::IsFull() const {
  // Counts entries, not present players: someone who has left still takes up a place, so nobody
  // can replace him.
  return std::ssize(players_) >= network_.GetBattle().GetMatchInfo()->Players;
}

std::string PlayerJoinManager::ToText() const {
  std::string text;
  for (const BattlePlayerInfo& player : players_) text += player.ToString() + "\n";
  return text;
}

// On a client

void PlayerJoinManager::RegisterClientHandlers(NetworkClient& client) {
  // Ignored, because the client gets the same data with the players' entities.
  client.RegisterHandler(kPlayerSelection, [](const NetworkMessage&) {});
  client.RegisterHandler(kServerVersion, [](const NetworkMessage& message) {
    std::string& revision = Settings::GetInstance().GameServerScmRevision;
    // The server's revision is stored in the settings whether or not it matches. A mismatch is
    // only logged, and the client stays connected.
    revision = message.Reader.Read<std::string>();
    if (revision == RevisionInfo::SCM_REVISION) return;
    Debug::LogWarningFormat("The match may fall apart: its server is build {0}, and this is {1}",
                            revision, RevisionInfo::SCM_REVISION);
  });
}

void PlayerJoinManager::OnClientConnect(NetworkConnection& server) {
  // The server accepts the id only from a connection that `OnServerAddPlayer` has recorded, so the
  // request for a player has to reach it first.
  server.Send(kPlayerId, TextMessage{GameService::Get().TarvoContext->PlayerId});
}

// On the server

void PlayerJoinManager::RegisterServerHandlers(NetworkServer& server) {
  server.RegisterHandler(kPlayerId, [this](const NetworkMessage& message) { OnPlayerId(message); });
}

void PlayerJoinManager::SendSelections(NetworkConnection& client) const {
  // Covers those who joined before this client came. `Join` announces later ones to all clients.
  for (const BattlePlayerInfo& player : players_) {
    client.Send(kPlayerSelection, SelectionMessage{player});
  }
}

void PlayerJoinManager::OnServerAddPlayer(const std::shared_ptr<NetworkConnection>& conn) {
  joining_.push_back(conn);
}

void PlayerJoinManager::OnPlayerId(const NetworkMessage& message) {
  const auto& conn = message.Conn;
  if (!conn->IsFirst(message.Type)) return;
  const auto player_id = message.Reader.Read<std::string>();
  // Erasing both tests and uses up the entry: an id without a request for a player is refused, and
  // one request admits one id at most.
  if (std::erase(joining_, conn) == 0) {
    return conn->LogRefusal("player for PlayerId message not found");
  }
  // Sent before the checks, so that a client who is refused below still learns the server's
  // version.
  conn->Send(kServerVersion, TextMessage{RevisionInfo::SCM_REVISION});
  if (!CanJoin(player_id)) return conn->LogRefusal("The match does not expect " + player_id);
  if (!IsProven(*conn, player_id)) {
    return conn->LogRefusal("A player claims to be " + player_id);
  }
  Debug::LogInfo("Player Joined: " + player_id);

  const PlayerSelections& selections = network_.GetBattle().GetSelectionInfo();
  const auto own = std::ranges::find(selections, player_id, &BattlePlayerSelectionInfo::PlayerId);
  // The battle already knows this player's selection, so he joins at once. The -1 is a placeholder
  // that `Join` replaces.
  if (own != selections.end()) return Join({*own, -1, conn});
  Debug::LogWarningFormat(
      LogChannel::Loading,
      "player selection not found playerId:{0}. Requesting one from persistence server.",
      player_id);
  RequestSelection(player_id, conn);
}

bool PlayerJoinManager::CanJoin(std::string_view player_id) const {
  // The battle time and the end of the mission are read from the current simulation, which must be
  // the server's.
  const SimScope in_server(true);
  const bool is_here =
      std::ranges::find(players_, player_id, &BattlePlayerInfo::PlayerId) != players_.end();
  // Joining is possible only while the battle time is negative. The id must not be in `players_`
  // yet, so a player who has left can't come back under the same id.
  return !is_here && !IsFull() && BattleManager::GetBattleTime() < 0 &&
         !BattleManager::HasMissionEnded();
}

void PlayerJoinManager::RequestSelection(const std::string& player_id,
                                         const std::shared_ptr<NetworkConnection>& conn) {
  using Result = TarvoShared::GetPlayerSelectionResult;
  const auto join = lifetime_.Bind([this, player_id, conn](const std::shared_ptr<Result>& found) {
    // The reply comes later, so everything is checked again. Meanwhile the client may have left,
    // the last place may have been taken, the battle may have begun, or the same id may have
    // joined.
    if (conn->IsClosed() || !CanJoin(player_id)) return;
    if (!found || !found->Characters) {
      return Debug::LogErrorFormat("player selection message not found playerId:{0}", player_id);
    }
    BattlePlayerInfo player{
        {player_id, found->PlayerName.value_or(""), *found->Characters, found->Squad.value_or("")},
        -1,
        conn};
    // `Join` and the functions it calls dereference every character, so null entries must go
    // first.
    std::erase(player.Characters, nullptr);
    Join(std::move(player));
  });
  BattleCommandUtils::SendBattleGetSelection(
      player_id, [join](CommandCallResult& reply) { join(reply.Consume<Result>()); });
}

void PlayerJoinManager::AddBot(BattlePlayerSelectionInfo selection) {
  selection.PlayerId.clear();
  // A bot skips `CanJoin` and the proof of identity. The null connection is what `IsBotControlled`
  // looks at.
  Join({std::move(selection), -1, nullptr});
}

const BattlePlayerInfo* PlayerJoinManager::Remove(const std::shared_ptr<NetworkConnection>& conn) {
  // The client may leave between requesting a player and sending his id; then it is only in this
  // list.
  std::erase(joining_, conn);
  // `conn` must not be null, or this would find a bot. The entry stays in place, and
  // `GetPlayerCount` leaves it out once its connection is closed.
  const auto found = std::ranges::find(players_, conn, &BattlePlayerInfo::Connection);
  return found != players_.end() ? &*found : nullptr;
}

void PlayerJoinManager::Join(BattlePlayerInfo player) {
  Debug::LogInfoFormat("Character Selection playerId:{0}, characters:{1}", player.PlayerId,
                       FormatCharacterSelection(player));
  // The number equals the entry's index, since entries are only appended: the first player gets 0,
  // the second 1.
  player.PlayerNumber = static_cast<int>(players_.size());
  const char team = ChooseTeam(player.PlayerNumber);
  if (player.PlayerName.empty()) player.PlayerName = GetPlaceholderName(team, player.PlayerNumber);
  players_.push_back(std::move(player));
  // `player` has been moved from, so from here on the stored entry is used. A reference to it
  // stays valid when others join.
  network_.GetServer()->SendToAll(kPlayerSelection, SelectionMessage{players_.back()});
  SpawnPlayer(players_.back(), team);
  network_.OnPlayerSpawned();
}

char PlayerJoinManager::ChooseTeam(int player_number) {
  // Decided once, for the first player, and kept. Drawing again for the second could put both on
  // the same team.
  if (!is_reversed_) {
    const SimScope in_server(true);
    is_reversed_ = network_.GetBattle().GetMatchInfo()->IsBotMatch &&
                   Service::GetSim().GetSimRand().Range(0, 2) == 1;
  }
  const bool is_second = player_number % 2 == 1;
  // Without a swap, number 0 compares false with false and gets `TEAM_B`, and number 1 gets
  // `TEAM_A`. With a swap, number 0 gets `TEAM_A`.
  return is_second != *is_reversed_ ? Constants::TEAM_A : Constants::TEAM_B;
}

void PlayerJoinManager::SpawnPlayer(const BattlePlayerInfo& player, char team) {
  NetworkServer& server = *network_.GetServer();
  const std::string side = std::string(Constants::TEAM_PREFIX) + team;
  const ActionPoint* start = nullptr;
  {
    const SimScope in_server(true);
    // Chosen once, so all heroes of a player start at the same point. If the team has none, the
    // error is logged and the heroes still spawn, at the zero position.
    start = GameService::GetSim().Map->GetActionPointManager().GetRandomStartPosition(side);
    if (!start) Debug::LogErrorFormat("No available start positions for team: {0}", side);
  }

  std::vector<Entity*> heroes;
  for (const auto& data : player.Characters) {
    const std::string uid = data->Uid.value_or("");
    const int row = NetworkUtils::GetRowId(SheetId::Characters, uid);
    // Tested before the cast below, which would turn -1 into a huge row. Only this hero is left
    // out; the others still spawn.
    if (row < 0) {
      Debug::LogErrorFormat("There is no character {0} to spawn", uid);
      continue;
    }
    Entity& hero = *network_.Instantiate(
        /*on_server=*/true, {NetworkSheet::Character, static_cast<uint32_t>(row), uid},
        start ? start->GetPosition() : Vector3(), start ? start->GetRotation() : Quaternion());
    // The owner's data and the group are set before the hero is spawned, so it already has them
    // when the server takes it over.
    auto& character = *hero.Get<CharacterComponent>();
    character.PlayerNumber = player.PlayerNumber;
    character.PlayerId = player.PlayerId;
    character.PlayerName = player.PlayerName;
    character.Data = data;
    hero.GetOrAttach<GroupComponent>().Initialize(std::string(Constants::GROUP_PREFIX) + team);
    // The first hero that can be spawned becomes the connection's player object. If the first
    // character is unknown, the second takes that role. Further heroes, and all heroes of a bot,
    // are spawned without a connection.
    if (heroes.empty() && player.Connection) {
      server.AddPlayerForConnection(player.Connection, hero);
    } else {
      server.Spawn(hero);
    }
    heroes.push_back(&hero);
    const SimScope in_server(true);
    CharacterSimLoader::FinishSetupCharacter(hero, /*is_player=*/true);
    // Comes after the setup is finished, so observers of the event find a complete hero.
    if (player.IsBotControlled()) SendSimEvent(EventId::PlayerBotReady, hero);
  }

  const SimScope in_server(true);
  // Comes last, because the player entity is given the list of spawned heroes. It is built here
  // rather than by `Instantiate`, whose blueprint has no room for number, id, team and squad, so
  // the network behaviors must be added by hand before `Spawn`.
  Entity& manager = Service::GetAssetManager().CreateEntity();
  PlayerManagerLoader::SetUpPlayerManager(manager, player.PlayerNumber, player.PlayerId, team,
                                          heroes, player.Squad, /*has_auto_revive=*/true);
  AddNetworkBehaviors(manager, NetworkSheet::Player, 0);
  server.Spawn(manager);
}

}  // namespace Vantor
