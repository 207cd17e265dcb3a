#pragma once

#include "script/nodes/node_types.h"

namespace Vantor {

// Each function adds the nodes of the file that defines it.

void AddAnimationNodes(Pellix::NodeTypes& types);
void AddAudioNodes(Pellix::NodeTypes& types);
void AddCameraNodes(Pellix::NodeTypes& types);
void AddCinematicNodes(Pellix::NodeTypes& types);
void AddVfxNodes(Pellix::NodeTypes& types);
void AddWipeNodes(Pellix::NodeTypes& types);

/// The nodes that change what players see and hear.
inline void AddStagingNodes(Pellix::NodeTypes& types) {
  // Not under `ForPlayer`, so that a server reports a wipe in a match between players as an error.
  AddWipeNodes(types);
  const Pellix::NodeTypes::ForPlayer for_player(types);
  AddAnimationNodes(types);
  AddAudioNodes(types);
  AddCameraNodes(types);
  AddCinematicNodes(types);
  AddVfxNodes(types);
}

}  // namespace Vantor
