/*
 * Returns two paths that are set when this is compiled.
 */
#include "testing/project_folders.h"

namespace Pellix {

std::string GetSourceFolder() { return VANTOR_SOURCE_FOLDER; }
std::string GetBuildFolder() { return VANTOR_BUILD_FOLDER; }

}  // namespace Pellix
