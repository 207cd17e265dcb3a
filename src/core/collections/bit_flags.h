#pragma once

#include <cstdint>
#include <vector>

namespace Pellix::inline Collections {

/// A set of small numbers that grows as needed. Negative numbers are never in it.
class BitFlags {
 public:
  explicit BitFlags(int initial_size) : words_((initial_size > 0 ? initial_size + 31 : 0) / 32) {}

  /// The capacity in bits; always whole words.
  int GetSize() const { return static_cast<int>(words_.size()) * 32; }

  void Set(int bit) {
    if (bit < 0) return;
    if (bit >= GetSize()) Grow(static_cast<size_t>(bit) / 32 + 1);
    words_[static_cast<size_t>(bit) / 32] |= Mask(bit);
  }
  void Unset(int bit) {
    if (IsSet(bit)) words_[static_cast<size_t>(bit) / 32] &= ~Mask(bit);
  }
  bool IsSet(int bit) const {
    return bit >= 0 && bit < GetSize() && (words_[static_cast<size_t>(bit) / 32] & Mask(bit)) != 0;
  }
  /// Keeps the size.
  void Clear() { words_.assign(words_.size(), 0); }

 private:
  static uint32_t Mask(int bit) { return 1U << (bit % 32); }

  void Grow(size_t needed) {
    size_t size = words_.empty() ? 1 : words_.size();
    while (size < needed) size *= 2;
    words_.resize(size);
  }

  std::vector<uint32_t> words_;
};

}  // namespace Pellix::inline Collections
