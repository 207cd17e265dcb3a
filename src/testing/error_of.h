#pragma once

#include <string>

#include "platform/system/exception.h"

namespace Pellix {

/// The message of the `Exception` that `action` throws, or "" if it throws none.
std::string ErrorOf(auto&& action) {
  try {
    action();
  } catch (const Exception& e) {
    return e.what();
  }
  return "";
}

}  // namespace Pellix
