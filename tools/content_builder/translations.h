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

/// Finds texts that a language lacks, except for URLs, and texts whose placeholders differ from
/// another language's.
void CheckTranslations(std::span<const Translation> translations, Problems& problems);

/// Finds languages without `loaded` or without `embedded` texts, and ids that are in both. The game
/// chooses an embedded language, and adds the loaded texts whose ids are new.
void CheckAgainstEmbedded(std::span<const Translation> loaded,
                          std::span<const Translation> embedded, Problems& problems);

}  // namespace Vantor
