#include "content/configs/revision_info.h"

namespace Vantor::inline Configs {

// The build defines the macros; see cmake/revision.cmake.
#define VANTOR_VERSION VANTOR_MAJOR "." VANTOR_MINOR "." VANTOR_PATCH

const char* const RevisionInfo::MAJOR = VANTOR_MAJOR;
const char* const RevisionInfo::MINOR = VANTOR_MINOR;
const char* const RevisionInfo::PATCH = VANTOR_PATCH;
const char* const RevisionInfo::BUILD_NUMBER = VANTOR_BUILD_NUMBER;
const char* const RevisionInfo::BUILD_PHASE = VANTOR_BUILD_PHASE;
const char* const RevisionInfo::APP_VERSION =
    VANTOR_VERSION "-" VANTOR_BUILD_NUMBER "_" VANTOR_BUILD_PHASE;
const char* const RevisionInfo::APP_VERSION_SHORT = VANTOR_VERSION;
const char* const RevisionInfo::SCM_REVISION = VANTOR_REVISION;

}  // namespace Vantor::inline Configs
