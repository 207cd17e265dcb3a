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
  /// Name of the object that the platform calls; it outlives the game.
  static constexpr const char* GAME_SERVICES_OBJECT_NAME = "Game Services Manager";

  explicit GameServicesController(std::unique_ptr<IGameServicesManager> manager);

  IGameServicesManager& GetManager() { return *manager_; }
  /// Called at each start. Leaves out beginners, and players who refused or are linked already.
  void AttemptAutomaticSignInPrompt();

 private:
  class Receiver;

  void OnSignedIn(std::string_view token);
  void OnSignInFailed(std::string_view error);
  /// Reports achievements that were completed without being signed in.
  void ProcessAchievementsSinceLastLogin();
  void OnOperationCompleted(const TarvoShared::OperationUpdatedEvent& operation);
  void OnOperationProgressed(const TarvoShared::OperationUpdatedEvent& operation);

  std::unique_ptr<IGameServicesManager> manager_;
  EventObservers events_;
};

}  // namespace Vantor
