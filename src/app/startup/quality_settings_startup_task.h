#pragma once

#include "app/startup/startup_step.h"

namespace Vantor {

/// Offers the next lower tier of graphics if the game ran too slowly. Done when the player has
/// answered, or at once without an offer. Needs the rendering manager.
void OfferLowerQuality(const OnStepDone& done);

}  // namespace Vantor
