/*
 * Moves an object by a sum of sine waves that fades to nothing, driven by the view time's frames.
 * The constructor registers the observer, and `End` unregisters it and releases the object.
 */
#include "camera_input/camera_shake_effect.h"

#include "core/host/service.h"
#include "core/host/view.h"
#include "core/time/view_time_engine.h"
#include "platform/math/trigonometry.h"

namespace Vantor {

CameraShakeEffect::CameraShakeEffect(const Ref<SceneObject>& shaken, float duration,
                                     float intensity)
    : shaken_(shaken), duration_(duration), intensity_(intensity) {
  Service::GetView().GetViewTime().RegisterFrameTimeObserver(this);
}

void CameraShakeEffect::OnViewFrameTime(float dt) {
  // The negated test also ends the shake for a duration of 0, before the division by `duration_`
  // below.
  if (!(time_ < duration_)) return End();
  // Three waves with different periods, so that the shake doesn't look regular.
  const float a = 50 * time_;
  const float b = 65 * time_;
  const float c = 125 * time_;
  const float left = 1 - time_ / duration_;
  const Vector3 offset = {Cos(b) + Sin(c) + Sin(a), Cos(a) + Sin(b) + Sin(c), 0};
  // The squared factor makes the shake fade quickly at first: halfway through, `left` is 0.5 and
  // the strength a quarter.
  shaken_->SetLocalPosition(offset * (intensity_ * left * left));
  time_ += dt;
}

void CameraShakeEffect::End() {
  Service::GetView().GetViewTime().UnregisterFrameTimeObserver(this);
  // After a shake has run out, the destructor calls this again, when `shaken_` is already null.
  if (shaken_) shaken_->SetLocalPosition({});
  shaken_ = nullptr;
}

}  // namespace Vantor
