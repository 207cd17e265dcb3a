#pragma once

namespace Vantor {

/// Registers the files of content that the program ships with, so that only newer ones are loaded
/// from the server.
void ReclassifyEmbeddedAssets();

/// Begins to load what stays in memory for the whole run.
void LoadPersistentAssets();

}  // namespace Vantor
