#pragma once

#include <algorithm>
#include <utility>

#include "platform/ui/canvas_part.h"

namespace Pellix::inline Platform {

/// Affects its object and everything below it, in combination with the groups above and below.
class CanvasGroup final : public CopyableComponent<CanvasGroup, CanvasPart> {
 public:
  /// 0 to 1; at 0 nothing is drawn.
  float GetAlpha() const { return alpha_; }
  void SetAlpha(float alpha) {
    const float sound = alpha > 0 ? std::min(alpha, 1.0F) : 0;
    if (std::exchange(alpha_, sound) != sound) MarkChanged();
  }
  bool IsInteractable() const { return is_interactable_; }
  void SetInteractable(bool interactable);
  /// If false, touches go through to what lies behind.
  bool GetBlocksRaycasts() const { return blocks_raycasts_; }
  void SetBlocksRaycasts(bool blocks) {
    if (std::exchange(blocks_raycasts_, blocks) != blocks) MarkChanged();
  }

  void Shape(const Canvas&, CanvasState& state) override {
    state.Alpha *= alpha_;
    state.BlocksRaycasts = state.BlocksRaycasts && blocks_raycasts_;
  }

 private:
  bool ShapesOtherCanvases() const override { return true; }

  float alpha_ = 1;
  bool is_interactable_ = true;
  bool blocks_raycasts_ = true;
};

}  // namespace Pellix::inline Platform
