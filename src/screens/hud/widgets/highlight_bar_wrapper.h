#pragma once

#include <string_view>

#include "core/host/tickers.h"
#include "core/vantor.h"
#include "entities/entity.h"
#include "screens/hud/hud_utils.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// Name and health of the enemy under the reticle. Lost health drains away gradually.
class HighlightBarWrapper {
 public:
  /// As a share of the whole bar, per second of real time.
  static constexpr float RED_FILL_REDUCTION_RATE = 0.9F;

  struct Elements {
    IElement& Container;
    IProgressImage& Fill;
    IProgressImage& RedFill;
    ILabel& NameLabel;
    IElement& IconContainer;
    ISpriteImage& Icon;
  };

  /// The bar is hidden at first.
  explicit HighlightBarWrapper(const Elements& elements);

  /// The entity whose health the bar shows.
  EntityHandle Owner;

  void ShowBar(bool show);
  void PositionBar(const Vector3& viewport_point) const;
  void SetName(std::string_view name) const { elements_.NameLabel.SetText(name); }
  /// Hides the icon if the name is empty.
  void SetIcon(std::string_view sprite_name) const;
  void SetPct(float health) const { elements_.Fill.SetFillAmount(HudUtils::GetHealthFill(health)); }
  void SkipDrain() const { elements_.RedFill.SetFillAmount(elements_.Fill.GetFillAmount()); }

 private:
  const Elements elements_;
  TrueFrameTicker drain_;
};

}  // namespace Vantor
