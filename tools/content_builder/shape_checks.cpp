/*
 * Completes the parallel lists of shapes, then records each shape's uid as a reference to art of
 * the same name, so that a shape without art can be found.
 */
#include "shape_checks.h"

#include "content/schema/shape_sheets.h"
#include "parallel_lists.h"

namespace Vantor {

using Columns = CollidersColumnId;

// No list is required here, so a shape may leave out those that it doesn't need.
static const ParallelLists kShapeLists[] = {
    {.Needed = {},
     .Optional = {Columns::Name, Columns::Type, Columns::CenterX, Columns::CenterY,
                  Columns::CenterZ, Columns::RotationX, Columns::RotationY, Columns::RotationZ,
                  Columns::SizeX, Columns::SizeY, Columns::SizeZ}},
};

void CompleteShapes(SheetBuilder& shapes, References& references, Problems& problems) {
  CompleteLists(shapes, kShapeLists, problems);
  for (const std::string& uid : shapes.GetUids(SimDataSheetId::Colliders)) {
    if (uid == "charGenericTrooper") continue;  // Stands in for figures that have no shape.
    references.Add(shapes.NameRow(uid, SimDataSheetId::Colliders), kArt, uid);
  }
}

}  // namespace Vantor
