#pragma once

#include "platform/enum_table.h"

namespace Vantor::TarvoShared {

/// How far a row of content has come; sheets hold the names.
PELLIX_ENUM(DevelopmentStatus, None, Active, Development, Disabled, Deprecated);

/// Whether players may own what the row describes.
constexpr bool IsValidDevelopmentStatus(DevelopmentStatus status) {
  return status == DevelopmentStatus::Active || status == DevelopmentStatus::Disabled;
}

}  // namespace Vantor::TarvoShared
