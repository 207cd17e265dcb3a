#pragma once

#include <functional>

#include "core/host/tickers.h"
#include "entities/entity.h"
#include "screens/hud/widgets/buff_icon_wrapper.h"
#include "screens/hud/widgets/buff_row.h"
#include "ui/framework/element.h"

namespace Vantor {

struct BuffUpdateInfo;

/// A row of icons for one entity's buffs, as high as the tray and beginning at the tray's pivot.
class HudBuffIconTrayWrapper {
 public:
  /// Creates the elements of an icon as children of `tray`. They must last as long as `tray`.
  using IconMaker = std::function<TemplateIconStatusElements&(IElement& tray)>;

  /// The tray shows up to `max_items` + 1 icons, and ignores further buffs.
  HudBuffIconTrayWrapper(IElement& tray, IconMaker make_icon, int max_items,
                         bool fills_left_to_right);

  /// Null empties the tray.
  void SetEntity(Entity* entity);
  /// Updates of other entities are ignored.
  void UpdateBuffToView(const BuffUpdateInfo& update);

 private:
  void AddBuffToView(const BuffInfo& info, int duration, int remaining_time);
  BuffIconWrapper MakeIcon() const;
  float GetPlace(size_t slot) const;

  IElement& tray_;
  const IconMaker make_icon_;
  const int max_items_;
  const float direction_;
  EntityHandle entity_;
  BuffRow<BuffIconWrapper> icons_;
  ViewFrameTicker frames_;
};

}  // namespace Vantor
