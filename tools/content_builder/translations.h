#pragma once

#include <span>
#include <string>

#include "sheet_builder.h"

namespace Vantor {

/// The string table of one language.
struct Translation {
  std::string Locale;
  SheetBuilder Strings;
};

/// Reports texts that a language lacks, except for URLs, and texts whose placeholders differ from
/// another language's.
void CheckTranslations(std::span<const Translation> translations, Problems& problems);

/// Reports languages without `loaded` or `embedded` texts, since the game needs both. Also reports
/// ids that are in both, since the game would ignore their loaded texts.
void CheckAgainstEmbedded(std::span<const Translation> loaded,
                          std::span<const Translation> embedded, Problems& problems);

}  // namespace Vantor
