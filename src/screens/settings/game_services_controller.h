#pragma once

#include <memory>
#include <string_view>

#include "core/vantor.h"
#include "game/event_observers.h"
#include "player_model/rules/operation_rules.h"
#include "screens/settings/game_services_manager.h"

namespace Vantor {

/// Comes, boxed, with `GameServicesSignedIn` and `GameServicesSignedOut`.
PELLIX_ENUM(AccountProvider, GAMECENTER, GOOGLEPLAY);

/// Leads from the game to the platform's game services and back: who is signed in there, and which
/// of the player's tasks count as achievements.
class GameServicesController {
 public:
  /// Of the object that the platform calls; it outlives the game.
  static constexpr const char* GAME_SERVICES_OBJECT_NAME = "Game Services Manager";

  explicit GameServicesController(std::unique_ptr<IGameServicesManager> manager);

  IGameServicesManager& GetManager() { return *manager_; }
  /// At each start, until the player has refused once. Beginners are left alone.
  void AttemptAutomaticSignInPrompt();

 private:
  class Receiver;

  void OnSignedIn(std::string_view token);
  void OnSignInFailed(std::string_view error);
  /// What was achieved while nobody was signed in.
  void ProcessAchievementsSinceLastLogin();
  void OnOperationCompleted(const TarvoShared::OperationUpdatedEvent& operation);
  void OnOperationProgressed(const TarvoShared::OperationUpdatedEvent& operation);

  std::unique_ptr<IGameServicesManager> manager_;
  EventObservers events_;
};

}  // namespace Vantor
