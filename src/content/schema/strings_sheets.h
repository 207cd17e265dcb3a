#pragma once

#include "content/schema/sheet_id.h"

namespace Vantor {

// The texts, by their ids.
PELLIX_SHEET(StringsSheetId::Strings, LocalizedStringsColumnId, (Text, String));

}  // namespace Vantor
