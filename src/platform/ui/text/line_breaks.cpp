/*
 * Decides from the Unicode line breaking classes of two neighbouring characters, which ICU
 * supplies, whether a line may end between them. The rules are tried in order and the first that
 * applies wins, so blanks come before punctuation and punctuation before ideographs.
 */
#include "platform/ui/text/line_breaks.h"

#include <unicode/uchar.h>

namespace Pellix::inline Platform {

static int GetClass(char32_t character) {
  return u_getIntPropertyValue(static_cast<UChar32>(character), UCHAR_LINE_BREAK);
}

bool IsBreakingSpace(char32_t character) {
  return character == '\t' || GetClass(character) == U_LB_SPACE;
}

/// Characters next to which a line may break. Not Korean ones: Korean has blanks between words.
static bool IsIdeographic(int line_class) {
  return line_class == U_LB_IDEOGRAPHIC || line_class == U_LB_CONDITIONAL_JAPANESE_STARTER ||
         line_class == U_LB_NONSTARTER;
}

/// Before these signs, a line may only break after a blank.
static bool CannotBeginLine(int line_class) {
  switch (line_class) {
    case U_LB_CLOSE_PUNCTUATION:
    case U_LB_CLOSE_PARENTHESIS:
    case U_LB_EXCLAMATION:
    case U_LB_INFIX_NUMERIC:
    case U_LB_BREAK_SYMBOLS:
    case U_LB_NONSTARTER:
    case U_LB_QUOTATION:
    case U_LB_COMBINING_MARK:
    case U_LB_GLUE:
    case U_LB_SPACE:
      return true;
    default:
      return false;
  }
}

bool CanBreakBetween(char32_t before, char32_t after) {
  const int class_after = GetClass(after);
  // Of several blanks, only the last allows a break, so that all of them stay at the end of the
  // line.
  if (IsBreakingSpace(before)) return !IsBreakingSpace(after);
  if (CannotBeginLine(class_after)) return false;
  const int class_before = GetClass(before);
  if (class_before == U_LB_HYPHEN || class_before == U_LB_BREAK_AFTER) {
    // Keeps a sign with its number: no break within "-5".
    return class_after != U_LB_NUMERIC;
  }
  if (class_before == U_LB_OPEN_PUNCTUATION || class_before == U_LB_GLUE) return false;
  // The full stop "。" is above 0x2000 and allows a break before a Latin letter, while "}" doesn't.
  const bool ends_sentence = class_before == U_LB_CLOSE_PUNCTUATION;
  return IsIdeographic(class_before) || IsIdeographic(class_after) ||
         (ends_sentence && before > 0x2000);
}

}  // namespace Pellix::inline Platform
