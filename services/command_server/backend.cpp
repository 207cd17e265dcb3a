/*
 * Holds the state that the services share: the database with its tables, the game content, and the
 * log. The constructor loads the content and fails if it can't, while RefreshContent later swaps
 * in newly built content and keeps running if that can't be read. The content's version number
 * links the two, and IsUpToDate compares it with the version each player's game was started with.
 * Errors and refused input pass through Report, which limits how often they appear, and then reach
 * WriteLog, which limits the size of the log and each sender's part of it.
 */
#include "services/command_server/backend.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <utility>
#include <vector>

#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "content/schema/game_schema.h"
#include "core/utils/string_utils.h"
#include "platform/bundles/bundle_file.h"
#include "platform/math/numbers.h"
#include "platform/system/clock.h"
#include "platform/text/format.h"
#include "platform/text/plain_text.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/date_time_utils.h"

namespace Vantor {

/// The tables of the backend's database. Times are milliseconds since 1970. Older versions of the
/// services must still be able to use the database, so a table whose columns change gets a new
/// name.
static constexpr Database::Sql kSchema = R"(
  CREATE TABLE IF NOT EXISTS accounts (
    id TEXT PRIMARY KEY, model TEXT NOT NULL, login_time INT NOT NULL, logins_today INT NOT NULL,
    arena_event TEXT NOT NULL, is_adopted INT NOT NULL,
    -- Copies from the model, for queries.
    level INT NOT NULL, rating INT NOT NULL);
  CREATE INDEX IF NOT EXISTS accounts_by_level ON accounts (level, rating, id);
  -- The public profiles of players, as JSON. Older versions don't update them, so a profile is only
  -- valid if its login time is the account's.
  CREATE TABLE IF NOT EXISTS profiles (
    player TEXT PRIMARY KEY, login_time INT NOT NULL, profile TEXT NOT NULL);
  CREATE TRIGGER IF NOT EXISTS profiles_of_accounts AFTER DELETE ON accounts BEGIN
    DELETE FROM profiles WHERE player = old.id; END;
  -- When recent accounts were created. Unused ones are deleted after a day.
  CREATE TABLE IF NOT EXISTS new_accounts (player TEXT PRIMARY KEY, time INT NOT NULL);
  CREATE INDEX IF NOT EXISTS new_accounts_by_time ON new_accounts (time);

  -- The version of the content with which each player's game was started.
  CREATE TABLE IF NOT EXISTS started_games (player TEXT PRIMARY KEY, content INT NOT NULL);
  CREATE TRIGGER IF NOT EXISTS started_games_of_accounts AFTER DELETE ON accounts BEGIN
    DELETE FROM started_games WHERE player = old.id; END;

  -- Replies to commands, in case these are repeated. Encrypted, since some contain secrets.
  CREATE TABLE IF NOT EXISTS replies (
    player TEXT NOT NULL, token TEXT NOT NULL, time INT NOT NULL, reply TEXT NOT NULL,
    PRIMARY KEY (player, token));
  CREATE INDEX IF NOT EXISTS replies_by_time ON replies (time);
  -- Replies with the time 0 don't expire.
  CREATE INDEX IF NOT EXISTS last_replies ON replies (player) WHERE time = 0;

  -- The time of each player's latest action, and the tokens of the last batch's actions.
  CREATE TABLE IF NOT EXISTS latest_actions (
    player TEXT PRIMARY KEY, time INT NOT NULL, tokens TEXT NOT NULL);

  -- The last second that was used as a seed for each player's random loot.
  CREATE TABLE IF NOT EXISTS loot_seconds (player TEXT PRIMARY KEY, second INT NOT NULL);

  -- Until when each player's time is taken up by won missions, see `RequireTimeToWin`.
  CREATE TABLE IF NOT EXISTS mission_times (player TEXT PRIMARY KEY, time INT NOT NULL);

  -- When each player has repeated missions in the latest 24 hours.
  CREATE TABLE IF NOT EXISTS repeated_missions (player TEXT NOT NULL, time INT NOT NULL);
  CREATE INDEX IF NOT EXISTS repeated_missions_by_player ON repeated_missions (player, time);

  -- Accounts of game services, and the player to whom each is linked.
  CREATE TABLE IF NOT EXISTS social_links (
    network TEXT NOT NULL, account TEXT NOT NULL, player TEXT NOT NULL,
    PRIMARY KEY (network, account), UNIQUE (network, player));
  -- Names of linked accounts in newer games: see `SocialLinks`.
  CREATE TABLE IF NOT EXISTS social_aliases (
    account TEXT PRIMARY KEY, older TEXT UNIQUE NOT NULL);

  CREATE TABLE IF NOT EXISTS bundle_purchases (player TEXT NOT NULL, bundle TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS bundle_purchases_by_player ON bundle_purchases (player, bundle);

  CREATE TABLE IF NOT EXISTS standings (
    event TEXT NOT NULL, player TEXT NOT NULL, score INT NOT NULL, item TEXT NOT NULL,
    PRIMARY KEY (event, player));
  CREATE INDEX IF NOT EXISTS standings_by_score ON standings (event, score DESC, player);
  CREATE TABLE IF NOT EXISTS arena_wins (player TEXT NOT NULL, time INT NOT NULL);
  CREATE INDEX IF NOT EXISTS arena_wins_by_player ON arena_wins (player, time);
  CREATE TABLE IF NOT EXISTS arena_battles (player TEXT PRIMARY KEY, count INT NOT NULL);

  CREATE INDEX IF NOT EXISTS accounts_by_login ON accounts (login_time, id);
  -- Players who search for a match. Searches don't outlast the services.
  CREATE TEMP TABLE searches (
    player TEXT PRIMARY KEY, begin INT NOT NULL, previous_poll INT NOT NULL, last_poll INT NOT NULL,
    is_ready INT NOT NULL, region TEXT NOT NULL, rating INT NOT NULL, map TEXT NOT NULL,
    info TEXT NOT NULL, address TEXT NOT NULL);
  -- How many matches each player has missed in a row, the time of the last one, and the address
  -- from which the player had searched for it. While `count` equals `excused`, these matches only
  -- affect other players of the address.
  CREATE TEMP TABLE absences (
    player TEXT PRIMARY KEY, count INT NOT NULL, time INT NOT NULL, address TEXT NOT NULL,
    excused INT NOT NULL);
  -- Only used by older versions.
  DROP TABLE IF EXISTS seekers;
  -- Unfinished matches that take place on a battle server. `time`: when the match was created.
  -- `has_server`: whether the server was started. This happens when the first player joins, unless
  -- it was started manually. `address`: the network address of one of the players.
  CREATE TEMP TABLE battles (
    room TEXT PRIMARY KEY, map TEXT NOT NULL, time INT NOT NULL, has_server INT NOT NULL,
    is_of_beginners INT NOT NULL, address TEXT NOT NULL);
  -- The players who are connected to the room of their match.
  CREATE TEMP TABLE room_members (
    room TEXT NOT NULL, player TEXT NOT NULL, PRIMARY KEY (room, player));
  -- The rooms of manually started battle servers that wait for players, and the time at which each
  -- has entered its room, in milliseconds of the steady clock. New matches use these servers first.
  CREATE TEMP TABLE waiting_servers (room TEXT PRIMARY KEY, since INT NOT NULL);
  -- Matches are kept until all players have been informed of the result.
  CREATE TABLE IF NOT EXISTS matches (
    room TEXT PRIMARY KEY, begin INT NOT NULL, is_hosted INT NOT NULL, bot_level INT NOT NULL,
    bot TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS contestants (
    room TEXT NOT NULL, player TEXT NOT NULL, opponent_rating INT NOT NULL, has_rivalry INT NOT NULL,
    info TEXT NOT NULL, standing INT NOT NULL, PRIMARY KEY (player, room));
  CREATE INDEX IF NOT EXISTS contestants_by_room ON contestants (room);
  -- Matches between players of the same network address.
  CREATE TABLE IF NOT EXISTS neighbour_matches (room TEXT PRIMARY KEY);
  CREATE TRIGGER IF NOT EXISTS neighbour_matches_of_matches AFTER DELETE ON matches BEGIN
    DELETE FROM neighbour_matches WHERE room = old.room; END;

  CREATE TABLE IF NOT EXISTS alliances (
    -- The number is the tag by which players can find the alliance.
    number INTEGER PRIMARY KEY AUTOINCREMENT, id TEXT UNIQUE NOT NULL, created INT NOT NULL,
    name TEXT NOT NULL, lower_name TEXT UNIQUE NOT NULL, description TEXT NOT NULL,
    icon TEXT NOT NULL, region TEXT NOT NULL, is_open INT NOT NULL, is_locked INT NOT NULL,
    min_level INT NOT NULL);
  CREATE TABLE IF NOT EXISTS alliance_members (
    player TEXT PRIMARY KEY, alliance TEXT NOT NULL, role INT NOT NULL, joined INT NOT NULL,
    last_crate INT NOT NULL DEFAULT 0,
    -- The last week whose beginning the player was notified of, and the last with a full crate.
    begun_week INT NOT NULL, full_week INT NOT NULL DEFAULT 0,
    -- Copies from the model.
    name TEXT NOT NULL, avatar TEXT NOT NULL, level INT NOT NULL, last_login INT NOT NULL);
  CREATE INDEX IF NOT EXISTS alliance_members_by_alliance ON alliance_members (alliance);
  CREATE TABLE IF NOT EXISTS alliance_wins (
    alliance TEXT NOT NULL, player TEXT NOT NULL, time INT NOT NULL);
  CREATE INDEX IF NOT EXISTS alliance_wins_by_time ON alliance_wins (alliance, time);
  -- Chat passes of former members, until the chat has revoked them.
  CREATE TABLE IF NOT EXISTS ended_chat_passes (pass TEXT NOT NULL);
  -- Former members whose messages the chat must still delete, by their names in the chat.
  CREATE TABLE IF NOT EXISTS unwanted_talkers (channel TEXT NOT NULL, talker TEXT NOT NULL);

  CREATE TABLE IF NOT EXISTS alliance_feed (
    id INTEGER PRIMARY KEY AUTOINCREMENT, alliance TEXT NOT NULL, time INT NOT NULL,
    type TEXT NOT NULL, player TEXT NOT NULL, name TEXT NOT NULL, avatar TEXT NOT NULL,
    answered INT NOT NULL, by_name TEXT NOT NULL, role INT NOT NULL);
  CREATE INDEX IF NOT EXISTS alliance_feed_by_time ON alliance_feed (alliance, time);
  -- Open requests, by the id of their entry in the feed.
  CREATE TABLE IF NOT EXISTS alliance_requests (
    player TEXT NOT NULL, alliance TEXT NOT NULL, id INT NOT NULL, PRIMARY KEY (player, alliance));
  CREATE INDEX IF NOT EXISTS alliance_requests_by_alliance ON alliance_requests (alliance, id);
  -- Only used by older versions.
  DROP TRIGGER IF EXISTS addresses_of_requests;
  DROP TABLE IF EXISTS request_addresses;

  -- The shares of each network address's accounts, see `AddressShares`.
  CREATE TABLE IF NOT EXISTS address_shares (
    what TEXT NOT NULL, address TEXT NOT NULL, player TEXT NOT NULL, until INT NOT NULL);
  CREATE INDEX IF NOT EXISTS address_shares_by_address ON address_shares (what, address);
  CREATE INDEX IF NOT EXISTS address_shares_by_player ON address_shares (what, player);
  CREATE INDEX IF NOT EXISTS address_shares_by_time ON address_shares (until);
  CREATE TRIGGER IF NOT EXISTS shares_of_requests AFTER DELETE ON alliance_requests BEGIN
    DELETE FROM address_shares WHERE what = 'request ' || old.alliance AND player = old.player; END;
  -- The share of an ejected member is kept until it expires.
  CREATE TRIGGER IF NOT EXISTS shares_of_members AFTER DELETE ON alliance_members BEGIN
    DELETE FROM address_shares WHERE what = 'alliance ' || old.alliance AND player = old.player
    AND until = 0x7FFFFFFFFFFFFFFF; END;
  CREATE TRIGGER IF NOT EXISTS shares_of_standings AFTER DELETE ON standings BEGIN
    DELETE FROM address_shares WHERE what = 'event ' || old.event AND player = old.player; END;

  -- Changes that testers have made to accounts.
  CREATE TABLE IF NOT EXISTS cheats (player TEXT NOT NULL, command TEXT NOT NULL, time INT NOT NULL);

  -- Notifications for the next reply to each player, if the player's game can receive them.
  CREATE TABLE IF NOT EXISTS news (
    player TEXT NOT NULL, alliance TEXT NOT NULL, name TEXT NOT NULL, type TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS news_by_player ON news (player);
  CREATE TABLE IF NOT EXISTS listeners (player TEXT PRIMARY KEY, login_time INT NOT NULL);
)";

// Reads all default patches into memory, in the order of `DEFAULT_PATCHES`, and throws if one of
// them is missing or empty. Since nothing is applied yet, a failure here leaves the content as it
// was.
static std::vector<Bytes> ReadPatches(const std::string& folder) {
  std::vector<Bytes> patches;
  for (const std::string patch : Constants::DEFAULT_PATCHES) {
    const std::string path =
        folder + "/" +
        ContentLoadingUtils::GetDataFile(Constants::PATCHES_SUBDIR, patch + Constants::QVY_EXT)
            .BundlePath;
    const auto bundle = BundleFile::Map(path);
    // Only the first entry of a bundle is used. A missing bundle and one without entries both give
    // an empty view, so the check below covers them as well as an empty entry.
    const ByteView data =
        bundle && !bundle->GetEntries().empty() ? bundle->GetEntries()[0].Data : ByteView();
    if (data.empty()) throw Exception("Cannot read the patch " + path);
    // Copies the bytes, because `data` is only a view into the bundle, which is closed at the end
    // of this pass of the loop.
    patches.emplace_back(data.begin(), data.end());
  }
  return patches;
}

// Applies the patches in the order of the list. If one can't be read, those before it stay
// applied, so after an exception `content` may be half filled and must not be used.
static void Apply(const std::vector<Bytes>& patches, ContentDatabase& content) {
  for (const Bytes& patch : patches) {
    if (!content.ApplyPatch(patch)) throw Exception("A patch of the content cannot be read");
  }
}

/// Returns the path of the content's version file. The content builder writes this file last. So
/// when the file changes, the new content is complete.
static std::string GetVersionFile(const std::string& folder) { return folder + "/version"; }

static int32_t ReadManifestVersion(const std::string& folder) {
  const std::string path = GetVersionFile(folder);
  int32_t version = 0;
  // The text is trimmed first, so a line break at the end of the file does no harm. Anything that
  // isn't a valid 32-bit number is an error and doesn't count as version 0.
  if (Numbers::ParseInt32(Text::Trim(AsText(Files::ReadAll(path))), version) !=
      Numbers::ParseResult::Ok) {
    throw Exception("There is no number in " + path);
  }
  return version;
}

// The other members are initialized from the member `Options`, because the parameter `options` has
// already been moved from. An exception from the version file or the patches leaves the
// constructor, so there is no backend without content.
Backend::Backend(BackendOptions options)
    : Options(std::move(options)),
      Folder(Options.DataFolder),
      Keys(Folder),
      Database(Folder.GetDatabase(), kSchema),
      Clock(Options.ClockFile),
      Content(GetGameSchema()),
      ManifestVersion(ReadManifestVersion(Options.ContentFolder)) {
  // The version was read before the patches. If new content is built in between, `ManifestVersion`
  // is still the older number, and RefreshContent notices the difference and loads the content
  // again. In the opposite order, old patches could be kept under the new number.
  Apply(ReadPatches(Options.ContentFolder), Content);
  // Faults are only reported and don't prevent the start.
  ReportFaultsOfContent();
  Director.DirectorVersion = "1";
  Director.ServerUrl = Director.LoggerUrl = Options.CommandsUrl;
  Director.RelayAppId = "local";
  ClientSettings.Settings.emplace();
}

// Can be called often, since it returns early unless the version file has changed. Exceptions are
// caught for the whole function and reported, so a failed reading or trial leaves the old content
// in use.
void Backend::RefreshContent() try {
  std::error_code ignored;
  // With the error code, a missing file doesn't throw but gives the smallest possible time. That
  // counts as one change, and further calls return early until the file is back.
  const auto time =
      std::filesystem::last_write_time(GetVersionFile(Options.ContentFolder), ignored);
  // The new time is stored before anything is loaded. If loading fails, it is therefore not tried
  // again on each call, but only when the time of the file changes again.
  if (std::exchange(content_time_, time) == time) return;
  const int32_t version = ReadManifestVersion(Options.ContentFolder);
  // The file was written again with the same number, so the loaded content is kept.
  if (version == ManifestVersion) return;
  const std::vector<Bytes> patches = ReadPatches(Options.ContentFolder);
  // Tests the patches on a separate object. If one can't be read, the exception is thrown here,
  // while `Content` is still whole.
  ContentDatabase trial(GetGameSchema());
  Apply(patches, trial);
  // Replaces the whole object, because loading the new content into the old object wouldn't remove
  // old rows. The new object must have the same address, because other code holds references to
  // `Content`.
  std::destroy_at(&Content);
  // Uses the same bytes that the trial has just accepted and doesn't read the files again, as
  // these may have changed in the meantime.
  Apply(patches, *std::construct_at(&Content, GetGameSchema()));
  ReportFaultsOfContent();
  // From now on IsUpToDate returns false for players whose game was started with another version.
  ManifestVersion = version;
  // Battle servers that are waiting for players have loaded the old content.
  Database.Run("DELETE FROM waiting_servers");
  // The next call of IsRude builds the filter again from the current word lists.
  swear_filter_.reset();
} catch (const std::exception& e) {
  ReportError(e.what(), "the content that was built anew");
}

// Also returns false for a player without a row in `started_games`, as the count is then 0.
bool Backend::IsUpToDate(std::string_view player_id) {
  return Database.GetInt("SELECT count(*) FROM started_games WHERE player = ? AND content = ?",
                         {player_id, int64_t{ManifestVersion}}) > 0;
}

void Backend::ReportFaultsOfContent() {
  // Each fault is its own kind of error for Report, which accepts at most 100 kinds per minute. Of
  // 150 different faults, at most the first 100 would appear.
  for (const std::string& fault : TarvoShared::GameConstants::FindFaults(Content)) {
    ReportError(fault, "the content");
  }
}

// Builds the filter on the first call and keeps it until RefreshContent resets it. If the folder
// can't be opened, the exception goes to the caller, the filter stays unset, and the next call
// tries again.
bool Backend::IsRude(std::string_view text) {
  if (!swear_filter_) {
    std::vector<std::string> words;
    const std::string folder = Options.ContentFolder + "/../resources/censoredWords";
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
      const Bytes list = Files::ReadAll(file.path().string());
      std::ranges::copy(StringUtils::StringToList(AsText(list), "\n"), std::back_inserter(words));
    }
    swear_filter_.emplace(words, "", '*');
  }
  return swear_filter_->FindsIn(text);
}

// Exceptions derived from std::exception don't reach the caller, so a full disk can't make a
// command fail just because it logs something. An empty `player_id` or `address` means that there
// is no such sender, and no limit for it.
void Backend::WriteLog(std::string_view text, std::string_view player_id,
                       std::string_view address) try {
  // 32 << 20 bytes are 32 MiB. The limits derived from it are 1 MiB per day for a player and 4 MiB
  // for an address.
  constexpr size_t kMaxLogBytes = 32 << 20;
  // The maximum number of bytes that each player, and each address, can log per day. Otherwise a
  // single sender could fill the log and displace all other messages.
  const std::pair<std::string_view, size_t> limits[] = {{player_id, kMaxLogBytes / 32},
                                                        {address, kMaxLogBytes / 8}};
  // Held to the end of the function's body, since the shares, the byte count and the open file
  // must change together.
  const std::lock_guard lock(log_mutex_);
  const int64_t day = Clock.GetNow() / TarvoShared::DateTimeUtils::ONE_DAY_MS;
  // All shares start again at 0 when the number of whole days since 1970 changes, which is at
  // midnight UTC.
  if (std::exchange(log_day_, day) != day) log_shares_.clear();
  std::string line = DateTime::FromUnixMilliseconds(Clock.GetNow()).Format("yyyy-MM-dd HH:mm:ss ");
  if (!player_id.empty()) line += std::string(player_id) + " ";
  // Marks where the message begins, so that the time and the player id remain if the message is
  // replaced below.
  const size_t begin = line.size();
  line += MakePlain(text);
  // Checks both limits first. Otherwise an address whose share is used up could still create many
  // players, and fill the memory with their entries.
  for (const auto& [sender, most] : limits) {
    const auto found = log_shares_.find(sender);
    // Drops the line without a trace. The sender's last line in the log is then the notice written
    // below when the limit was passed.
    if (found != log_shares_.end() && found->second > most) return;
  }
  for (const auto& [sender, most] : limits) {
    if (sender.empty()) continue;
    size_t& used = log_shares_[std::string(sender)];
    used += line.size();
    // Only the line that passes the limit gets this notice. A player who has used 1,048,500 bytes
    // and logs 100 more reaches 1,048,600, which is above 1,048,576, so the notice is written; the
    // next line is dropped by the check above. If the player's limit replaces the line, the
    // address is charged for the shortened one.
    if (used > most) line.replace(begin, line.npos, "… has said so much that the rest is left out");
  }
  const std::string path = Folder.GetLog();
  const bool exists = Files::Exists(path);
  // The operator may have deleted or moved the file.
  if (!exists) log_.reset();
  // While no file is open, the count is taken from the disk. After a restart it therefore
  // continues with the size of the existing log.
  if (!log_) log_bytes_ = exists ? std::filesystem::file_size(path) : 0;
  if (log_bytes_ > kMaxLogBytes) {
    // The file is closed before it is renamed, because some systems refuse to rename an open file.
    // The renaming replaces an earlier ".old" file, so at most two logs exist. As the size is
    // checked before writing, a log can exceed the maximum by its last line.
    log_.reset();
    std::filesystem::rename(path, path + ".old");
    log_bytes_ = 0;
  }
  if (!log_) log_ = Files::OpenAppend(path);
  // The additional byte is for the line break.
  log_bytes_ += line.size() + 1;
  if (!log_->WriteLine(line)) throw Exception("Cannot write to " + path);
  // Ends a row of failures, so that the next one is printed again. The handler below runs after
  // the lock has been released, which is why it sets the flag with an atomic exchange.
  is_log_broken_ = false;
} catch (const std::exception& e) {
  // Only reports the first of several failures in a row, because clients can cause any number.
  if (!is_log_broken_.exchange(true)) std::fprintf(stderr, "%s\n", e.what());
}

// The message alone is the kind of error. The same message from two different places within a
// minute is therefore reported only once, with the first place.
void Backend::ReportError(const std::string& what, const std::string& where) {
  Report(what, Format("ERROR {0} ({1})", what, where));
}

void Backend::ReportBadInput(const std::string& what, const std::string& where) {
  // All refused input counts as one kind of error. Otherwise a client could use up the limit for
  // error reports by sending many different kinds.
  Report("bad input", Format("REFUSED {0} ({1})", what, where));
}

// Prints and logs the first report of each kind and drops repetitions for a minute. Callers aren't
// told whether the text was dropped.
void Backend::Report(const std::string& kind, const std::string& text) {
  constexpr int64_t kInterval = 60'000;
  // The steady clock keeps the interval right even if the system's time is changed.
  const int64_t now = Pellix::Clock::GetSteadyMilliseconds();
  // Forgets kinds that were reported at least a minute ago. Dropped repetitions don't renew the
  // stored time, so an error that occurs every 10 seconds is still reported at 0, 60 and 120
  // seconds.
  std::erase_if(errors_, [&](const auto& error) { return error.second <= now - kInterval; });
  constexpr size_t kMaxKinds = 100;
  // Returns if too many kinds are remembered or if this kind is one of them. The maximum also
  // bounds the memory and the output when every message is different, for example because it
  // contains an id.
  if (errors_.size() >= kMaxKinds || !errors_.try_emplace(kind, now).second) return;
  const std::string line = MakePlain(text);
  std::fprintf(stderr, "%s\n", line.c_str());
  // Passes no sender, so the daily limits don't apply; the limits above take their place. The text
  // has already been printed, and is visible even if the log can't be written.
  WriteLog(line);
}

}  // namespace Vantor
