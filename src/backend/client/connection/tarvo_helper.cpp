#include "backend/client/connection/tarvo_helper.h"

#include "backend/client/connection/tarvo_client.h"
#include "camera_input/input_manager.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/logging/debug.h"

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

}  // namespace

void TarvoHelper::ShowAlertDialog(std::string_view action, const std::exception_ptr& error,
                                  bool is_fatal) {
  if (TarvoClient* client = TarvoClient::GetInstance()) client->FlushLog();
  const Failure failure = GetFailure(error);
  Debug::LogErrorFormat("The {0} command failed. Status: {1}. Message: {2}", action, failure.Status,
                        failure.Message);
  if (Settings::GetInstance().IsHeadlessServer && is_fatal) std::rethrow_exception(error);
}

void TarvoHelper::ShowDirectorError(const std::exception_ptr&) {
  Debug::LogError(Service::GetLang().Get(StringId::SERVER_ERROR_DESC));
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
