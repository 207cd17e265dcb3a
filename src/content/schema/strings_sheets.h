#pragma once

#include "content/schema/sheet_id.h"

namespace Vantor {

// By the text's id.
PELLIX_SHEET(StringsSheetId::Strings, LocalizedStringsColumnId, (Text, String));

}  // namespace Vantor
