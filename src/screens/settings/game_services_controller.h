#pragma once

#include <memory>
#include <string_view>

#include "core/vantor.h"
#include "game/event_observers.h"
#include "player_model/rules/operation_rules.h"
#include "screens/settings/game_services_manager.h"

namespace Vantor {

/// The boxed payload of `GameServicesSignedIn` and `GameServicesSignedOut`.
PELLIX_ENUM(AccountProvider, GAMECENTER, GOOGLEPLAY);

/// Connects the game with the platform's game services: signing in, and the player's tasks that
/// count as achievements.
class GameServicesController {
 public:
  /// Name of the object that the platform calls. The object survives reloads of the game.
  static constexpr const char* GAME_SERVICES_OBJECT_NAME = "Game Services Manager";

  explicit GameServicesController(std::unique_ptr<IGameServicesManager> manager);

  IGameServicesManager& GetManager() { return *manager_; }
  /// Called at each start. Signs in, unless the player is a beginner or has signed out, or the last
  /// attempt was refused or has failed.
  void AttemptAutomaticSignInPrompt();

 private:
  class Receiver;

  void OnSignedIn(std::string_view token);
  void OnSignInFailed(std::string_view error);
  /// Reports achievements and progress that the player has reached while not signed in.
  void ProcessAchievementsSinceLastLogin();
  void OnOperationCompleted(const TarvoShared::OperationUpdatedEvent& operation);
  void OnOperationProgressed(const TarvoShared::OperationUpdatedEvent& operation);

  std::unique_ptr<IGameServicesManager> manager_;
  EventObservers events_;
};

}  // namespace Vantor
