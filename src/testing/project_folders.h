#pragma once

#include <string>

namespace Pellix {

/// The root of the checkout that this test was built from.
std::string GetSourceFolder();
/// Contains the programs, the built content in "shipped", and files that tests write for people,
/// such as pictures.
std::string GetBuildFolder();

}  // namespace Pellix
