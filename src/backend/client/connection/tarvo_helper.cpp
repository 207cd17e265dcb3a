#include "backend/client/connection/tarvo_helper.h"
#include "analytics/analytics.h"

#include "backend/client/connection/tarvo_client.h"
#include "camera_input/input_manager.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/logging/debug.h"
#include "game/fatal_error.h"

namespace Vantor {

namespace {

struct Failure {
  std::string Message;
  int32_t Status = 0;
  bool IsUnreachable = false;
};

Failure GetFailure(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const UnexpectedStatusException& e) {
    return {e.what(), e.Status};
  } catch (const Corvane::Tarvo::SecurityException& e) {
    return {e.what(), e.Status};
  } catch (const Corvane::Tarvo::ServerNotReachableException& e) {
    return {.Message = e.what(), .IsUnreachable = true};
  } catch (const std::exception& e) {
    return {e.what()};
  }
}

std::string GetText(const Failure& failure) {
  const Lang& lang = Service::GetLang();
  return Format("{0}\n\n{1}",
                lang.Get(failure.IsUnreachable ? StringId::CONNECTION_ERROR_DESC
                                               : StringId::SERVER_ERROR_DESC),
                lang.Get(StringId::SERVER_ERROR_INFO, failure.Status));
}

}  // namespace

void TarvoHelper::ShowAlertDialog(std::string_view action, const std::exception_ptr& error,
                                  bool is_fatal) {
  if (TarvoClient* client = TarvoClient::GetInstance()) client->FlushLog();
  const Failure failure = GetFailure(error);
  Debug::LogErrorFormat("The {0} command failed. Status: {1}. Message: {2}", action, failure.Status,
                        failure.Message);
  if (!is_fatal) return;
  FailFatally(FatalErrorEnum::TarvoException,
              Settings::GetInstance().IsHeadlessServer ? failure.Message : GetText(failure));
}

void TarvoHelper::ShowDirectorError(const std::exception_ptr& error) {
  const Exception failure(GetFailure(error).Message);
  Analytics::LogHandledException(failure);
  FailFatally(FatalErrorEnum::ClientConfigRequest,
              Settings::GetInstance().IsHeadlessServer
                  ? failure.what()
                  : Service::GetLang().Get(StringId::SERVER_ERROR_DESC));
}

void TarvoHelper::ShowUpdateDialog() {
  Debug::LogWarning(Service::GetLang().Get(StringId::UPDATE_NOW_DESC));
}

void TarvoHelper::ShowMaintenanceDialog(const std::string& message) {
  Debug::LogWarning(Service::GetLang().GetOptional(message).value_or(message));
}

void TarvoHelper::DisableInput() { Service::GetUserInput().IncDisable(); }
void TarvoHelper::EnableInput() { Service::GetUserInput().DecDisable(); }

}  // namespace Vantor
