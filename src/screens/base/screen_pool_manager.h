#pragma once

#include "ui/widgets/screen_pool.h"

namespace Vantor {

/// Pools of screens that have to open without a wait. A new pool needs a line here and another in
/// the constructor.
class ScreenPoolManager {
 public:
  ScreenPoolManager();

  ScreenPool<class CinematicTitleScreen> CinematicTitleScreenPool;
  ScreenPool<class DialogRespawnScreen> DialogRespawnScreenPool;
  ScreenPool<class EnemyRoleIconScreen> EnemyRoleIconScreenPool;
  ScreenPool<class GameDialogScreen> GameDialogScreenPool;
  ScreenPool<class GenericDialogScreen> GenericDialogScreenPool;
  ScreenPool<class GenericInfoScreen> GenericInfoScreenPool;
  ScreenPool<class NarrativeDialogScreen> NarrativeDialogScreenPool;
  ScreenPool<class PopupBackerScreen> PopupBackerScreenPool;
};

}  // namespace Vantor
