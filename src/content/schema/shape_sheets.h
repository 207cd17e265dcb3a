#pragma once

#include "content/schema/sheet_id.h"

namespace Vantor {

// The colliders of an asset, as parallel lists, in the space of its root. `Type`: 1 for a box, 2
// for a capsule along its y axis, 3 for a sphere. Sizes are full lengths; a capsule's are diameter,
// height, diameter.
PELLIX_SHEET(SimDataSheetId::Colliders,
             CollidersColumnId,
             (Name, Strings),
             (Type, Ints),
             (CenterX, Floats),
             (CenterY, Floats),
             (CenterZ, Floats),
             (RotationX, Floats),
             (RotationY, Floats),
             (RotationZ, Floats),
             (SizeX, Floats),
             (SizeY, Floats),
             (SizeZ, Floats));

}  // namespace Vantor
