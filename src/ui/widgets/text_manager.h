#pragma once

#include <string_view>

#include "core/vantor.h"
#include "platform/ui/label.h"
#include "ui/framework/elements.h"

namespace Vantor {

class TextManager {
 public:
  /// Prepares the glyphs, so that no frame of a battle stalls when the label shows the text.
  void CacheText(std::string_view text, const ILabel& label) {
    generator_.Populate(text, label.GetTextGenerationSettings());
  }

 private:
  TextGenerator generator_;
};

}  // namespace Vantor
