#pragma once

#include "game/event_observers.h"
#include "screens/hud/widgets/hud_buff_icon_tray_wrapper.h"
#include "screens/hud/widgets/hud_player_buff_display.h"

namespace Vantor {

class HudElements;

/// Shows the hero's buffs and their names, and the buffs of his target and of an arena opponent.
class HudBuffTrays {
 public:
  HudBuffTrays(HudElements& elements, bool is_arena,
               const HudBuffIconTrayWrapper::IconMaker& make_icon);

  void FollowActiveCharacters();

 private:
  const bool is_arena_;
  HudBuffIconTrayWrapper player_;
  HudBuffIconTrayWrapper under_reticle_;
  HudBuffIconTrayWrapper opponent_;
  HudPlayerBuffDisplay player_texts_;
  EventObservers events_;
};

}  // namespace Vantor
