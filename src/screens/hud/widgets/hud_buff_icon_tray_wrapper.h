#pragma once

#include <functional>

#include "core/host/tickers.h"
#include "entities/entity.h"
#include "screens/hud/widgets/buff_icon_wrapper.h"
#include "screens/hud/widgets/buff_row.h"
#include "ui/framework/element.h"

namespace Vantor {

struct BuffUpdateInfo;

/// The buffs of one entity as a row of icons, which begins at the pivot of `tray` and is as high.
class HudBuffIconTrayWrapper {
 public:
  /// Makes the elements of an icon below the tray, to last as long as that.
  using IconMaker = std::function<TemplateIconStatusElements&(IElement& tray)>;

  /// It takes new icons until it has one more than `max_items`.
  HudBuffIconTrayWrapper(IElement& tray, IconMaker make_icon, int max_items,
                         bool fills_left_to_right);

  /// May be null.
  void SetEntity(Entity* entity);
  /// Those of other entities are ignored.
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
