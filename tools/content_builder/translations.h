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

/// Finds texts that a language lacks, or whose placeholders differ from another language's.
void CheckTranslations(std::span<const Translation> translations, Problems& problems);

/// The game chooses its language among the embedded tables, and then adds the texts of the loaded
/// one. Finds languages that have only one of the two, and ids that stand in both.
void CheckAgainstEmbedded(std::span<const Translation> loaded,
                          std::span<const Translation> embedded, Problems& problems);

}  // namespace Vantor
