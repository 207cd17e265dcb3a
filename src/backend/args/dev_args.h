#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands with which developers choose the content; unused.

struct DevPatchesApplyArgs : PlayerIdArgs {
  std::optional<TextList> Patch;

  JSON_RECORD(Patch, MembersOf<PlayerIdArgs>());
};

struct DevPatchPermaContentSetVersionArgs : PlayerIdArgs {
  int32_t ManifestVersion = 0;

  JSON_RECORD(ManifestVersion, MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
