#pragma once

namespace Pellix::inline Platform {

/// Whether a line may end after `before` and the next begin with `after`. Chinese and Japanese
/// texts may break nearly everywhere, others mainly after blanks and hyphens.
bool CanBreakBetween(char32_t before, char32_t after);

/// Whether the character is a blank that may hang over the end of a line.
bool IsBreakingSpace(char32_t character);

}  // namespace Pellix::inline Platform
