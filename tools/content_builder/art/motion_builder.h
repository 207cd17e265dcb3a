#pragma once

#include <map>
#include <string>
#include <vector>

#include "art/art_row.h"
#include "platform/animation/animator_controller.h"

namespace Vantor {

/// Makes animation clips and controllers from tables; `content/README.md` describes the tables.
class MotionBuilder {
 public:
  // These functions each add a row of the sheet that they are named after.

  void AddClip(const ArtRow& row);
  void AddClipEvent(const ArtRow& row);
  // Rows of keyframes, with a column for each time.
  void AddTurn(const ArtRow& row);
  void AddMove(const ArtRow& row);
  void AddStretch(const ArtRow& row);
  void AddGrowth(const ArtRow& row);
  void AddOpacity(const ArtRow& row);
  void AddTint(const ArtRow& row);
  void AddSwitch(const ArtRow& row);

  void AddParameter(const ArtRow& row);
  void AddState(const ArtRow& row);
  void AddTransition(const ArtRow& row);

  const std::map<std::string, Pellix::AnimationClip>& GetClips() const { return clips_; }
  const std::map<std::string, Pellix::AnimatorController>& GetControllers() const {
    return controllers_;
  }

 private:
  template <class T>
  using Keys = std::vector<Pellix::AnimationClip::Key<T>>;

  Pellix::AnimationClip& GetClip(const std::string& name) {
    return clips_.try_emplace(name, name).first->second;
  }
  Pellix::AnimatorController& GetController(const std::string& name) {
    return controllers_.try_emplace(name, name).first->second;
  }
  static Pellix::AnimationClip::Track& GetTrack(Pellix::AnimationClip& clip,
                                                const std::string& object);
  /// Reads the row's keys. If the last key comes after the clip's end, extends the clip.
  template <class T>
  static Keys<T> ReadKeys(const ArtRow& row, Pellix::AnimationClip& clip);
  template <class T>
  void AddKeys(const ArtRow& row, Keys<T> Pellix::AnimationClip::Track::*keys);

  std::map<std::string, Pellix::AnimationClip> clips_;
  std::map<std::string, Pellix::AnimatorController> controllers_;
};

}  // namespace Vantor
