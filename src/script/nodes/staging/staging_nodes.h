#pragma once

namespace Pellix {
class NodeTypes;
}

namespace Vantor {

// Each file of this folder ends with the list of its nodes.

void AddAnimationNodes(Pellix::NodeTypes& types);
void AddAudioNodes(Pellix::NodeTypes& types);
void AddCameraNodes(Pellix::NodeTypes& types);
void AddCinematicNodes(Pellix::NodeTypes& types);
void AddVfxNodes(Pellix::NodeTypes& types);
void AddWipeNodes(Pellix::NodeTypes& types);

/// The nodes that change only what is seen and heard.
inline void AddStagingNodes(Pellix::NodeTypes& types) {
  AddAnimationNodes(types);
  AddAudioNodes(types);
  AddCameraNodes(types);
  AddCinematicNodes(types);
  AddVfxNodes(types);
  AddWipeNodes(types);
}

}  // namespace Vantor
