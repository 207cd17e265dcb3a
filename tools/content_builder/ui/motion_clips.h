#pragma once

#include <set>
#include <vector>

#include "ui/layout.h"
#include "ui/theme.h"

namespace Vantor {

/// The objects in the "only(…)" terms of a motion.
std::set<int> GetOnlyShown(const LayoutMotion& motion);

/// A clip for each step of the cell "Plays" ("then" separates steps); at least one.
/// `rivals`: the objects that "only" shows or hides. Objects that fade with their children get a
/// canvas group.
std::vector<Pellix::AnimationClip> MakeClips(const LayoutMotion& motion,
                                             const std::set<int>& rivals, const Theme& theme,
                                             Layout& layout);

/// Holds the final state of `earlier` in `clip`, for all that `clip` does not move itself.
void HoldEnd(const Pellix::AnimationClip& earlier, Pellix::AnimationClip& clip);

}  // namespace Vantor
