#include "platform/system/exception.h"

#include "platform/scenes/type.h"

namespace Pellix::inline Platform {

std::string DescribeException(const std::exception_ptr& exception) {
  if (!exception) return "";
  try {
    std::rethrow_exception(exception);
  } catch (const std::exception& e) {
    std::string text = FullNameOf(typeid(e)) + ": " + e.what();
    if (const auto* nested = dynamic_cast<const std::nested_exception*>(&e)) {
      if (nested->nested_ptr()) text += "\n caused by " + DescribeException(nested->nested_ptr());
    }
    return text;
  } catch (...) {
    return "unknown exception";
  }
}

}  // namespace Pellix::inline Platform
