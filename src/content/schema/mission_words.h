#pragma once

#include "platform/text/enum_table.h"

namespace Vantor {

// Words that content uses for missions and their maps.

PELLIX_ENUM(InteractableResetType, Nothing, Reset, Pause, Decay, Continue);
PELLIX_ENUM(MissionDifficulty, Canon, Normal, Hard);
/// The direction of a link, as a player sees it. `Spot` leads from an endpoint to its cover; `None`
/// and `Ai` aren't meant for links.
PELLIX_ENUM(NodeLinkType, None, Forward, Back, Left, Right, Spot, Ai);
/// Characters stop at endpoints and walk on through pass-through points. An endpoint may have
/// spots: points with cover beside it.
PELLIX_ENUM(NodePointType, CoverCrouching, CoverStanding, Endpoint, PassThrough, Summon);
PELLIX_ENUM(VolumeType, Unknown, Prism, Sphere, Cylinder);

}  // namespace Vantor
