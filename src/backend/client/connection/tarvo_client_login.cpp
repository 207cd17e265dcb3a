/*
 * Takes the client from the question to the director to a complete login, each step started by the
 * outcome of the one before. The director's answer sets the server addresses, from which the
 * queues are built. A player then gets an account if the device has none, an auth key, and the
 * login; a battle server skips these and asks for its content with one command. `stage_` advances
 * as the steps succeed, and the rest of the client decides by it what may be used.
 */
#include <utility>

#include "backend/args/account_args.h"
#include "backend/args/battle_args.h"
#include "backend/args/director_args.h"
#include "backend/client/auth_helper.h"
#include "backend/client/batch_request_queue.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "backend/client/request_executor.h"
#include "backend/records/server_messages.h"
#include "backend/results/battle_results.h"
#include "backend/results/director_result.h"
#include "backend/results/login_results.h"
#include "content/configs/joined_host.h"
#include "content/configs/pref_constants.h"
#include "content/configs/revision_info.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "game/tarvo_helper.h"
#include "platform/scenes/application.h"
#include "platform/system/clock.h"
#include "platform/system/preferences.h"
#include "player_model/context/shared_context.h"
#include "player_model/game_status.h"
#include "shared_support/dates.h"

namespace Vantor {

namespace {

using Corvane::Tarvo::AuthHelper;
using Corvane::Tarvo::BatchRequestQueue;
using Corvane::Tarvo::ProtocolException;
using Corvane::Tarvo::RequestQueueSettings;
using Tarvo::DirectorResult;
namespace AuthUtils = Corvane::Tarvo::AuthUtils;

// The common base of the settings for the director, the game and the loggers. `CreateExecutor`
// reads the kind of server when an executor is created, not here.
RequestQueueSettings GetQueueSettings(std::string url) {
  RequestQueueSettings queue;
  queue.BackendUrl = std::move(url);
  queue.RequestHeaders.Add("Authorization", Settings::GetInstance().ClientGaeAuthHeader);
  queue.CreateExecutor = [] {
    // In an outage, players can decide how long they wait; a battle server must fail by itself.
    return std::make_shared<Corvane::Tarvo::EngineWebRequestExecutor>(
        Service::GetRoutineFactory(), /*is_patient=*/!Settings::GetInstance().IsHeadlessServer);
  };
  return queue;
}

// Tells the director what it answered last time, as `ProcessDirectorResults` stored it. A device
// without an account sends "newPlayer" as its id.
Tarvo::DirectorArgs GetDirectorArgs() {
  using Keys = PrefConstants;
  const DevicePlatform platform = Application::GetPlatform();
  return {.ClientVersion = RevisionInfo::APP_VERSION_SHORT,
          .ClientPlatform = platform == DevicePlatform::Ios       ? "ios"
                            : platform == DevicePlatform::Android ? "android"
                                                                  : "other",
          .LastDirectorVersion = Preferences::GetText(Keys::PREF_LAST_DIRECTOR_VERSION),
          .LastServerUrl = Preferences::GetText(Keys::PREF_LAST_SERVER_URL),
          .LastLoggerUrl = Preferences::GetText(Keys::PREF_LAST_LOGGER_URL),
          .LastDirectorUpdate = Preferences::GetText(Keys::PREF_LAST_DIRECTOR_UPDATE),
          .PlayerId = Preferences::GetText(Keys::GetPlayerIdPref(), "newPlayer")};
}

void ProcessDirectorResults(const DirectorResult& result) {
  using Keys = PrefConstants;
  Settings& settings = Settings::GetInstance();
  // An address that the director leaves out keeps its present setting. The two relay settings also
  // keep a value that the user has defined, but the server and the logger do not.
  if (result.ServerUrl) settings.TarvoServer = JoinedHost::GetUrl(*result.ServerUrl);
  if (result.LoggerUrl) settings.TarvoLogger = JoinedHost::GetUrl(*result.LoggerUrl);
  if (result.RelayAppId && !settings.IsUserDefined(Settings::GetName(&Settings::RelayAppId))) {
    settings.RelayAppId = *result.RelayAppId;
  }
  if (result.RelayNameServer &&
      !settings.IsUserDefined(Settings::GetName(&Settings::RelayNameServer))) {
    settings.RelayNameServer = JoinedHost::GetServer(*result.RelayNameServer);
  }
  // Stores the addresses as the director wrote them, before `JoinedHost` adapts them. A missing
  // one is stored as empty text, which replaces that of an earlier answer.
  Preferences::SetText(Keys::PREF_LAST_DIRECTOR_VERSION, result.DirectorVersion.value_or(""));
  Preferences::SetText(Keys::PREF_LAST_SERVER_URL, result.ServerUrl.value_or(""));
  Preferences::SetText(Keys::PREF_LAST_LOGGER_URL, result.LoggerUrl.value_or(""));
  Preferences::SetText(Keys::PREF_LAST_DIRECTOR_UPDATE,
                       std::to_string(Clock::GetLocalNow().ToUnixSeconds()));
  Debug::LogInfoFormat("Director {0}: server {1}, forces update: {2}, game is down: {3} {4}",
                       result.DirectorVersion.value_or(""), settings.TarvoServer,
                       result.ShouldForceUpdate, result.IsGameDown,
                       result.GameDownMessage.value_or(""));
  // A battle server has nobody to read a dialog. For players, the dialogs don't stop the login:
  // the caller goes on to build the queues.
  if (settings.IsHeadlessServer) return;
  if (result.ShouldForceUpdate) TarvoHelper::ShowUpdateDialog();
  if (result.IsGameDown) TarvoHelper::ShowMaintenanceDialog(result.GameDownMessage.value_or(""));
}

TarvoContext& CreateContexts(const std::string& player_id, const std::string& secret,
                             int64_t time) {
  GameService& game = GameService::Get();
  // The game service takes ownership. Commands that players send read their time from the shared
  // context, so it has to exist before the first of them.
  game.SetSharedContext(
      std::make_unique<TarvoShared::SharedContext>(player_id, Service::GetContentDatabase(), time));
  return game.TarvoContext.Create(player_id, secret);
}

}  // namespace

void TarvoClient::AskDirector() {
  if (Settings::GetInstance().ClientGaeAuthHeader.empty()) {
    Debug::LogError("Unable to get auth key for GAE web request.");
  }
  // `Run` calls this before it enters its guarded loop, so an exception that got out would end the
  // routine and leave the client without frames.
  try {
    RequestQueueSettings queue = GetQueueSettings(Settings::GetInstance().TarvoServer);
    queue.ErrorListener = std::bind_front(&TarvoClient::OnDirectorError, this);
    queue.SuccessListener = std::bind_front(&TarvoClient::OnSuccess, this);
    director_queue_ = std::make_shared<Corvane::Tarvo::XvdRequestQueue>(std::move(queue));
    director_queue_->CallCommand(
        CommandDescriptor()
            .SetCommandName("director")
            .SetMethod(Corvane::Tarvo::HttpMethod::GET)
            .SetArgs(GetDirectorArgs())
            .SetCallback(std::bind_front(&TarvoClient::OnDirectorResult, this)));
  } catch (const std::exception&) {
    OnDirectorError(std::current_exception());
  }
}

void TarvoClient::OnDirectorResult(CommandCallResult& result) {
  const Corvane::Tarvo::JsonText& answer = result.Consume();
  const auto director = Tarvo::XRQJsonAdapter::FromInternalRep<DirectorResult>(answer);
  // The version is what marks a valid answer, since the other fields may be missing. Throwing here
  // keeps a foreign answer from changing the settings.
  if (!director.DirectorVersion) throw ProtocolException(answer.Text);
  // Must come before `BuildQueues`, which reads the addresses that this has just set.
  ProcessDirectorResults(director);
  BuildQueues();
  if (Settings::GetInstance().IsHeadlessServer) {
    InitHeadless();
    return;
  }
  const std::string player_id = Preferences::GetText(PrefConstants::GetPlayerIdPref());
  const std::string secret = Preferences::GetText(PrefConstants::GetPlayerSecretPref());
  // An id without its secret cannot log in, so if either is missing, a new account is created.
  if (player_id.empty() || secret.empty()) {
    // Tries the storage before the account exists. If saving fails, the player is told, but the
    // game goes on with a new account.
    if (!Preferences::Save()) TarvoHelper::ShowNothingStored();
    AuthHelper(*request_queue_).GeneratePlayer(std::bind_front(&TarvoClient::OnNewPlayer, this));
  } else {
    Authenticate(player_id, secret);
  }
}

void TarvoClient::BuildQueues() {
  const Settings& settings = Settings::GetInstance();
  const auto get_settings = [](const std::string& url) {
    RequestQueueSettings queue = GetQueueSettings(url);
    queue.RequestHeaders.Add("Content-Type", "application/x-www-form-urlencoded");
    return queue;
  };
  RequestQueueSettings main = get_settings(settings.TarvoServer);
  // 15 minutes.
  main.KeepAliveIntervalSeconds = 900;
  // Lets a reply with this status pass as a success, so that `OnSuccess` can report the difference
  // between the two accounts instead of stopping the connection.
  main.ExpectedStatus.insert(static_cast<int32_t>(TarvoShared::GameStatus::Unsynchronized));
  main.SuccessListener = std::bind_front(&TarvoClient::OnSuccess, this);
  main.ErrorListener = std::bind_front(&TarvoClient::OnRequestQueueError, this);
  main.ReceiveListener = [this](const auto&) { CheckArenaRating(); };
  main.KeepAliveListener = std::bind_front(&TarvoClient::OnKeepAlive, this);
  request_queue_ = std::make_shared<BatchRequestQueue>(std::move(main));
  using DefeatMessage = Corvane::Tarvo::ServerMessage<TarvoShared::ArenaEndResult>;
  missed_defeats_ = request_queue_->AddMessageObserver<DefeatMessage>(
      "arena", [](const std::vector<DefeatMessage>& messages, const auto&) {
        if (messages.empty()) return;
        // One defeat is kept: of three messages the last one counts, and a later batch replaces
        // it.
        GameService::Get().TarvoContext->MissedDefeat = messages.back().Message;
      });

  const auto build_logger = [&](int32_t batch_size, int32_t interval_seconds) {
    RequestQueueSettings logger =
        get_settings(settings.TarvoLogger.empty() ? settings.TarvoServer : settings.TarvoLogger);
    logger.BatchSizeThreshold = batch_size;
    logger.BatchIntervalSeconds = interval_seconds;
    // One failure in either logger silences both, as they share the flag, and nothing sets it
    // again. The game itself is not disturbed.
    logger.ErrorListener = [this](const std::exception_ptr&) { is_logging_enabled_ = false; };
    return std::make_shared<BatchRequestQueue>(std::move(logger));
  };
  // Log messages go out in smaller batches and after a shorter time than metrics.
  log_queue_ = build_logger(30, 10);
  metric_queue_ = build_logger(50, 20);

  request_queue_->GetDeviceInfo() = log_queue_->GetDeviceInfo() = {
      .Locale = Service::GetLang().GetLocale(), .ClientVersion = RevisionInfo::APP_VERSION_SHORT};
  // Comes last, because `IsInitialized` promises that the queues exist. `OnSuccess` and
  // `OnKeepAlive` depend on that.
  stage_ = Stage::Initialized;
}

void TarvoClient::OnNewPlayer(const std::exception_ptr& error) {
  if (error) {
    TarvoHelper::ShowExceptionDialog(AuthUtils::AUTH_GENERATE_PLAYER_END_POINT, error);
    return;
  }
  const std::string player_id = request_queue_->GetPlayerId();
  const std::string secret = request_queue_->GetPlayerSecret();
  // Stored before the login, so that the account is not lost if the login fails. The next start
  // then finds both values and skips the creation.
  Preferences::SetText(PrefConstants::GetPlayerIdPref(), player_id);
  Preferences::SetText(PrefConstants::GetPlayerSecretPref(), secret);
  Preferences::Save();
  Authenticate(player_id, secret);
  // Must follow `Authenticate`, which creates the `TarvoContext` that holds this flag.
  GameService::Get().TarvoContext->IsNewPlayer = true;
}

void TarvoClient::Authenticate(const std::string& player_id, const std::string& secret) {
  Application::ShareDataFolder();
  CreateContexts(player_id, secret,
                 Portway::DateTimeExtensions::GetTime(request_queue_->GetServerUtcNow()));
  // The loggers need the player too, because their commands pass through the same backend
  // protocol.
  for (const auto& queue : {request_queue_, log_queue_, metric_queue_}) {
    queue->SetPlayerId(player_id);
    queue->SetPlayerSecret(secret);
  }
  if (Settings::GetInstance().TarvoRealAuth) {
    AuthHelper(*request_queue_, player_id, secret)
        .UpdateAuthToken(std::bind_front(&TarvoClient::UpdateAuthToken, this));
  } else {
    // Continues as if a token had arrived: the player id becomes the key, and a null error means
    // success.
    request_queue_->SetAuthKey(player_id);
    UpdateAuthToken(nullptr);
  }
}

void TarvoClient::UpdateAuthToken(const std::exception_ptr& error) {
  if (error) {
    TarvoHelper::ShowExceptionDialog(AuthUtils::AUTH_GET_TOKEN_END_POINT, error);
    return;
  }
  // The key was set on the main queue alone. The loggers must have it before the stage changes,
  // since `CanLog` accepts messages from then on.
  log_queue_->SetAuthKey(request_queue_->GetAuthKey());
  metric_queue_->SetAuthKey(request_queue_->GetAuthKey());
  stage_ = Stage::AuthUpdated;
  // Goes straight to the queue, without the time that `Send` would add. The input is not blocked
  // for it, unlike in `LogInAgain`.
  request_queue_->CallCommand(CreateLogin());
}

CommandDescriptor TarvoClient::CreateLogin() {
  TarvoShared::LoginArgs args;
  args.DeviceType = GetDeviceType();
  // Keeps fractions of an hour: an offset of 330 gives 5.5.
  args.TimeZoneOffset = Clock::GetUtcOffset() / 60.0;
  return CreatePlayerCommand("player.login", std::move(args))
      .SetCallback(std::bind_front(&TarvoClient::OnPlayerLoginFinish, this));
}

// Serves both the login of a player and the start of a battle server. It appends to `Patches`
// without clearing them, so it must run once per client; a second run would list the patches
// twice.
void TarvoClient::TakeContent(const auto& result) {
  login_.ManifestVersion = result.ManifestVersion;
  login_.ManifestPath = result.ManifestPath.value_or("");
  login_.ContentBaseUrl = JoinedHost::GetUrl(result.ContentBaseUrl.value_or(""));
  const auto patches = TarvoShared::View(result.Patches);
  // Checked before the loop, so none of a list that is too long is taken. Null entries count
  // towards the limit but are skipped below.
  if (patches.size() > JoinedHost::MAX_PATCHES) {
    throw ProtocolException("The host names too many patches.");
  }
  for (const auto& patch : patches) {
    if (patch) login_.Patches.push_back(*patch);
  }
}

void TarvoClient::OnPlayerLoginFinish(CommandCallResult& result) {
  // An exception here stops the queue, which shows a dialog.
  const auto login = result.Consume<TarvoShared::LoginResult>();
  if (!login || !login->PlayerModel) throw ProtocolException("The login has brought no account.");
  // Also runs after `LogInAgain`, where the new account and guild replace the old ones. Whoever
  // still holds the old pointer keeps seeing the old state.
  login_.Player = login->PlayerModel;
  login_.Guild = login->GuildInfo;
  // New content waits for the next start.
  if (!IsLoggedIn()) {
    login_.PlatformManifestPath = login->PlatformManifestPath.value_or("");
    TakeContent(*login);
  }

  TarvoContext& context = *GameService::Get().TarvoContext;
  context.BattleToken = login->BattleToken.value_or("");
  context.IsNewLogin = true;
  context.HasLoginRewards = login->HasLoginRewards;
  context.DailyLoginCount = login->DailyLoginCount;
  // The context may have been created with the device's time.
  TarvoShared::ContextLocator::GetContext().Time =
      Portway::DateTimeExtensions::GetTime(request_queue_->GetServerUtcNow());

  // Must come before the event, because its observers may ask for the account, and the getters
  // throw until the stage is `LoggedIn`.
  stage_ = Stage::LoggedIn;
  SendClientEvent(EventId::PlayerLoginCompleted, Boxed(login));
}

void TarvoClient::InitHeadless() {
  // A battle server plays for no account, so the contexts get no id, and the time 0 matches the
  // one that `Send` uses there.
  CreateContexts("", "", 0);
  TarvoShared::BattleInitArgs args;
  // Set by hand, since `CreateNewCommand2` fills in no player id.
  args.PlayerId = "headless";
  request_queue_->CallCommand(
      CreateNewCommand2("battle.init")
          .SetArgs(std::move(args))
          .SetCallback(std::bind_front(&TarvoClient::OnHeadlessInitFinish, this)));
}

void TarvoClient::OnHeadlessInitFinish(CommandCallResult& result) {
  try {
    const auto init = result.Consume<TarvoShared::BattleInitResult>();
    if (!init) throw ProtocolException("The backend has named no content.");
    TakeContent(*init);
    // Passes over `AuthUpdated`, as there is no token to fetch. From here on logging is possible
    // too, and `GetPlayerModel` returns null.
    stage_ = Stage::LoggedIn;
  } catch (const std::exception& e) {
    // Caught here rather than left to the queue, so that a server without content ends with a
    // message that names the cause.
    FailFatally(FatalErrorEnum::TarvoException, Format("Server Init Exception: {0}", e.what()));
  }
}

}  // namespace Vantor
