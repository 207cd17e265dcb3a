#pragma once

#include <string>
#include <string_view>

#include "core/host/tickers.h"
#include "entities/entity.h"
#include "screens/hud/widgets/buff_row.h"
#include "screens/hud/widgets/player_buff_text_wrapper.h"

namespace Vantor {

struct BuffInfo;
struct BuffUpdateInfo;

/// Names the buffs of one character, in lines below each other.
class HudPlayerBuffDisplay {
 public:
  /// `first_line`: where the list begins. The lines are copies of it.
  explicit HudPlayerBuffDisplay(ILabel& first_line);

  /// Empty if the content has no text for the buff.
  static std::string GetBuffText(const BuffInfo& info);
  static const Color& GetBuffColor(const BuffInfo& info);

  /// Null empties the list.
  void OnCharacterSwap(Entity* entity);
  /// Updates of other entities are ignored.
  void UpdateBuffToView(const BuffUpdateInfo& update);

 private:
  void AddBuffToView(const BuffInfo& info, bool has_duration);
  Vector3 GetPlace(size_t slot) const;

  ILabel& first_line_;
  const Vector3 start_position_;
  EntityHandle entity_;
  BuffRow<PlayerBuffTextWrapper> lines_;
  ViewFrameTicker frames_;
};

}  // namespace Vantor
