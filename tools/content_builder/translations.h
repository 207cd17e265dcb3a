#pragma once

#include <string>
#include <vector>

#include "sheet_builder.h"

namespace Vantor {

PELLIX_ENUM(StringsSheetId, Strings);
PELLIX_SHEET(StringsSheetId::Strings, StringsColumnId, (Text, String));

struct Translation {
  std::string Locale;
  SheetBuilder Strings;
};

/// Finds texts that a language lacks, or that take other arguments than those of another one.
void CheckTranslations(const std::vector<Translation>& translations, Problems& problems);

/// Asks for the texts that the program finds by the uid of a row, without a cell that names them.
void AddNamedTexts(const SheetBuilder& patch, References& references);

}  // namespace Vantor
