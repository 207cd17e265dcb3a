/*
 * Defines both here, where `VFXManager` is a complete type.
 */
#include "app/game_view.h"

#include "presentation/vfx_manager.h"

namespace Vantor {

GameView::GameView() = default;
GameView::~GameView() = default;

}  // namespace Vantor
