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
#include "player_model/rules/date_time_utils.h"

namespace Vantor {

/// Times are milliseconds since 1970. Older versions must be able to go on with the file: a table
/// that changes its columns gets another name.
static constexpr Database::Sql kSchema = R"(
  CREATE TABLE IF NOT EXISTS accounts (
    id TEXT PRIMARY KEY, model TEXT NOT NULL, login_time INT NOT NULL, logins_today INT NOT NULL,
    arena_event TEXT NOT NULL, is_adopted INT NOT NULL,
    -- From the model, to search by.
    level INT NOT NULL, rating INT NOT NULL);
  CREATE INDEX IF NOT EXISTS accounts_by_level ON accounts (level, rating, id);
  -- What others may see of a player, as JSON. Older versions don't keep it up to date, so it counts
  -- only with the account's login time.
  CREATE TABLE IF NOT EXISTS profiles (
    player TEXT PRIMARY KEY, login_time INT NOT NULL, profile TEXT NOT NULL);
  CREATE TRIGGER IF NOT EXISTS profiles_of_accounts AFTER DELETE ON accounts BEGIN
    DELETE FROM profiles WHERE player = old.id; END;
  -- Those that may be forgotten, if nothing comes of them.
  CREATE TABLE IF NOT EXISTS new_accounts (player TEXT PRIMARY KEY, time INT NOT NULL);
  CREATE INDEX IF NOT EXISTS new_accounts_by_time ON new_accounts (time);

  -- What commands were answered, for when they come again. Sealed, since some answers hold secrets.
  CREATE TABLE IF NOT EXISTS replies (
    player TEXT NOT NULL, token TEXT NOT NULL, time INT NOT NULL, reply TEXT NOT NULL,
    PRIMARY KEY (player, token));
  CREATE INDEX IF NOT EXISTS replies_by_time ON replies (time);
  -- Those that stay have no time.
  CREATE INDEX IF NOT EXISTS last_replies ON replies (player) WHERE time = 0;

  -- The latest time of a rule that each player's game has predicted, and what was in its last batch.
  CREATE TABLE IF NOT EXISTS latest_actions (
    player TEXT PRIMARY KEY, time INT NOT NULL, tokens TEXT NOT NULL);

  -- The last second that each player's game has drawn loot by.
  CREATE TABLE IF NOT EXISTS loot_seconds (player TEXT PRIMARY KEY, second INT NOT NULL);

  -- Up to when each player's time has gone into missions.
  CREATE TABLE IF NOT EXISTS mission_times (player TEXT PRIMARY KEY, time INT NOT NULL);

  -- Accounts of game services, and whose game each has.
  CREATE TABLE IF NOT EXISTS social_links (
    network TEXT NOT NULL, account TEXT NOT NULL, player TEXT NOT NULL,
    PRIMARY KEY (network, account), UNIQUE (network, player));
  -- By what name games call an account of older ones: see `SocialLinks`.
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
  -- Nobody searches for longer than the services run.
  CREATE TEMP TABLE searches (
    player TEXT PRIMARY KEY, begin INT NOT NULL, last_poll INT NOT NULL, is_ready INT NOT NULL,
    region TEXT NOT NULL, rating INT NOT NULL, map TEXT NOT NULL, info TEXT NOT NULL,
    address TEXT NOT NULL);
  -- How many matches have called each player since he last took part in one, when the latest did,
  -- and from which address he had searched for it.
  CREATE TEMP TABLE absences (
    player TEXT PRIMARY KEY, count INT NOT NULL, time INT NOT NULL, address TEXT NOT NULL);
  -- Of older versions.
  DROP TABLE IF EXISTS seekers;
  -- Until all players have been told how they ended.
  CREATE TABLE IF NOT EXISTS matches (
    room TEXT PRIMARY KEY, begin INT NOT NULL, is_hosted INT NOT NULL, bot_level INT NOT NULL,
    bot TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS contestants (
    room TEXT NOT NULL, player TEXT NOT NULL, opponent_rating INT NOT NULL, has_rivalry INT NOT NULL,
    info TEXT NOT NULL, standing INT NOT NULL, PRIMARY KEY (player, room));
  CREATE INDEX IF NOT EXISTS contestants_by_room ON contestants (room);

  CREATE TABLE IF NOT EXISTS alliances (
    -- The number is the tag that players find it by.
    number INTEGER PRIMARY KEY AUTOINCREMENT, id TEXT UNIQUE NOT NULL, created INT NOT NULL,
    name TEXT NOT NULL, lower_name TEXT UNIQUE NOT NULL, description TEXT NOT NULL,
    icon TEXT NOT NULL, region TEXT NOT NULL, is_open INT NOT NULL, is_locked INT NOT NULL,
    min_level INT NOT NULL);
  CREATE TABLE IF NOT EXISTS alliance_members (
    player TEXT PRIMARY KEY, alliance TEXT NOT NULL, role INT NOT NULL, joined INT NOT NULL,
    last_crate INT NOT NULL DEFAULT 0,
    -- The weeks of which the player has been told that they begin, and that their crate is full.
    begun_week INT NOT NULL, full_week INT NOT NULL DEFAULT 0,
    -- From the model.
    name TEXT NOT NULL, avatar TEXT NOT NULL, level INT NOT NULL, last_login INT NOT NULL);
  CREATE INDEX IF NOT EXISTS alliance_members_by_alliance ON alliance_members (alliance);
  CREATE TABLE IF NOT EXISTS alliance_wins (
    alliance TEXT NOT NULL, player TEXT NOT NULL, time INT NOT NULL);
  CREATE INDEX IF NOT EXISTS alliance_wins_by_time ON alliance_wins (alliance, time);
  -- Of members who have left, until the chat has been told.
  CREATE TABLE IF NOT EXISTS ended_chat_passes (pass TEXT NOT NULL);

  -- What members read.
  CREATE TABLE IF NOT EXISTS alliance_feed (
    id INTEGER PRIMARY KEY AUTOINCREMENT, alliance TEXT NOT NULL, time INT NOT NULL,
    type TEXT NOT NULL, player TEXT NOT NULL, name TEXT NOT NULL, avatar TEXT NOT NULL,
    answered INT NOT NULL, by_name TEXT NOT NULL, role INT NOT NULL);
  CREATE INDEX IF NOT EXISTS alliance_feed_by_time ON alliance_feed (alliance, time);
  -- Those who wait for an answer; by the entry in the feed.
  CREATE TABLE IF NOT EXISTS alliance_requests (
    player TEXT NOT NULL, alliance TEXT NOT NULL, id INT NOT NULL, PRIMARY KEY (player, alliance));
  -- From where they have come.
  CREATE TABLE IF NOT EXISTS request_addresses (id INTEGER PRIMARY KEY, address TEXT NOT NULL);
  CREATE TRIGGER IF NOT EXISTS addresses_of_requests AFTER DELETE ON alliance_requests BEGIN
    DELETE FROM request_addresses WHERE id = old.id; END;

  -- What testers have done to accounts.
  CREATE TABLE IF NOT EXISTS cheats (player TEXT NOT NULL, command TEXT NOT NULL, time INT NOT NULL);

  -- What players are to hear with their next reply, once their game listens.
  CREATE TABLE IF NOT EXISTS news (
    player TEXT NOT NULL, alliance TEXT NOT NULL, name TEXT NOT NULL, type TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS news_by_player ON news (player);
  CREATE TABLE IF NOT EXISTS listeners (player TEXT PRIMARY KEY, login_time INT NOT NULL);
)";

static std::vector<Bytes> ReadPatches(const std::string& folder) {
  std::vector<Bytes> patches;
  for (const std::string patch : Constants::DEFAULT_PATCHES) {
    const std::string path =
        folder + "/" +
        ContentLoadingUtils::GetDataFile(Constants::PATCHES_SUBDIR, patch + Constants::QVY_EXT)
            .BundlePath;
    const auto bundle = BundleFile::Map(path);
    const ByteView data =
        bundle && !bundle->GetEntries().empty() ? bundle->GetEntries()[0].Data : ByteView();
    if (data.empty()) throw Exception("Cannot read the patch " + path);
    patches.emplace_back(data.begin(), data.end());
  }
  return patches;
}

static void Apply(const std::vector<Bytes>& patches, ContentDatabase& content) {
  for (const Bytes& patch : patches) {
    if (!content.ApplyPatch(patch)) throw Exception("A patch of the content cannot be read");
  }
}

/// Written last by whoever builds the content.
static std::string GetVersionFile(const std::string& folder) { return folder + "/version"; }

static int32_t ReadManifestVersion(const std::string& folder) {
  const std::string path = GetVersionFile(folder);
  int32_t version = 0;
  if (Numbers::ParseInt32(Text::Trim(AsText(Files::ReadAll(path))), version) !=
      Numbers::ParseResult::Ok) {
    throw Exception("There is no number in " + path);
  }
  return version;
}

Backend::Backend(BackendOptions options)
    : Options(std::move(options)),
      Folder(Options.DataFolder),
      Keys(Folder),
      Database(Folder.GetDatabase(), kSchema),
      Clock(Options.ClockFile),
      Content(GetGameSchema()),
      ManifestVersion(ReadManifestVersion(Options.ContentFolder)) {
  Apply(ReadPatches(Options.ContentFolder), Content);
  Director.DirectorVersion = "1";
  Director.ServerUrl = Director.LoggerUrl = Options.CommandsUrl;
  Director.RelayAppId = "local";
  ClientSettings.Settings.emplace();
}

void Backend::RefreshContent() try {
  std::error_code ignored;
  const auto time =
      std::filesystem::last_write_time(GetVersionFile(Options.ContentFolder), ignored);
  if (std::exchange(content_time_, time) == time) return;
  const int32_t version = ReadManifestVersion(Options.ContentFolder);
  if (version == ManifestVersion) return;
  const std::vector<Bytes> patches = ReadPatches(Options.ContentFolder);
  ContentDatabase trial(GetGameSchema());
  Apply(patches, trial);
  // Everybody knows it by its place, and patches only add.
  std::destroy_at(&Content);
  Apply(patches, *std::construct_at(&Content, GetGameSchema()));
  ManifestVersion = version;
  swear_filter_.reset();
} catch (const std::exception& e) {
  ReportError(e.what(), "the content that was built anew");
}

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

void Backend::WriteLog(std::string_view text, std::string_view player_id) try {
  constexpr size_t kMaxLogBytes = 32 << 20;
  // Or one player could drive out what all others have said.
  constexpr size_t kMaxPlayerBytes = kMaxLogBytes / 32;
  const std::lock_guard lock(log_mutex_);
  const int64_t day = Clock.GetNow() / TarvoShared::DateTimeUtils::ONE_DAY_MS;
  if (std::exchange(log_day_, day) != day) log_shares_.clear();
  if (!player_id.empty()) {
    size_t& used = log_shares_[std::string(player_id)];
    if (used > kMaxPlayerBytes) return;
    used += text.size();
    if (used > kMaxPlayerBytes) text = "… has said so much that the rest is left out";
  }
  const std::string path = Folder.GetLog();
  if (log_bytes_ > kMaxLogBytes) {
    log_.reset();
    log_shares_.clear();
    std::filesystem::rename(path, path + ".old");
  }
  if (!log_) {
    log_ = Files::OpenAppend(path);
    log_bytes_ = std::filesystem::file_size(path);
  }
  std::string line = DateTime::FromUnixMilliseconds(Clock.GetNow()).Format("yyyy-MM-dd HH:mm:ss ");
  if (!player_id.empty()) line += std::string(player_id) + " ";
  line += MakePlain(text);
  log_bytes_ += line.size() + 1;
  if (!log_->WriteLine(line)) throw Exception("Cannot write to " + path);
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
}

void Backend::ReportError(const std::string& what, const std::string& where) {
  Report(what, Format("ERROR {0} ({1})", what, where));
}

void Backend::ReportBadInput(const std::string& what, const std::string& where) {
  // All kinds count as one, or a client that sends a hundred of them would silence all errors.
  Report("bad input", Format("REFUSED {0} ({1})", what, where));
}

void Backend::Report(const std::string& kind, const std::string& text) {
  constexpr int64_t kInterval = 60'000;
  const int64_t now = Pellix::Clock::GetSteadyMilliseconds();
  std::erase_if(errors_, [&](const auto& error) { return error.second <= now - kInterval; });
  constexpr size_t kMaxKinds = 100;
  if (errors_.size() >= kMaxKinds || !errors_.try_emplace(kind, now).second) return;
  const std::string line = MakePlain(text);
  std::fprintf(stderr, "%s\n", line.c_str());
  WriteLog(line);
}

}  // namespace Vantor
