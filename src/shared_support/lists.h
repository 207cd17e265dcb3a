#pragma once

#include <span>
#include <utility>
#include <vector>

#include "platform/system/exception.h"

namespace Portway::SharedUtils {

// Sort and search as the backend does: the order of equal elements is part of the result. `compare`
// returns a number below 0, 0 or above 0, like `strcmp`.

/// The index of an element equal to `key`, or the complement (~) of the index at which it belongs.
template <class T, class Key>
int BinarySearch(const std::vector<T>& list, const Key& key, auto&& compare) {
  int low = 0;
  int high = static_cast<int>(list.size()) - 1;
  while (low <= high) {
    const int middle = (low + high) / 2;
    const int order = compare(list[middle], key);
    if (order == 0) return middle;
    if (order < 0) {
      low = middle + 1;
    } else {
      high = middle - 1;
    }
  }
  return ~low;
}

template <class T>
void QuickSort(std::span<T> list, auto&& compare) {
  int left = 0;
  int right = static_cast<int>(list.size()) - 1;
  const auto at = [&](int index) -> T& {
    if (index >= 0 && index < static_cast<int>(list.size())) return list[index];
    throw Pellix::InvalidOperationException("The order of the elements contradicts itself");
  };
  const auto swap_if_greater = [&](int a, int b) {
    if (a != b && compare(at(a), at(b)) > 0) std::swap(at(a), at(b));
  };
  while (left < right) {
    const int middle = left + (right - left) / 2;
    swap_if_greater(left, middle);
    swap_if_greater(left, right);
    swap_if_greater(middle, right);
    const T pivot = at(middle);
    int i = left;
    int j = right;
    while (i <= j) {
      while (compare(at(i), pivot) < 0) i++;
      while (compare(pivot, at(j)) < 0) j--;
      if (i > j) break;
      if (i < j) std::swap(at(i), at(j));
      i++;
      j--;
    }
    // Sorts the shorter part in a recursive call, so that the stack stays low.
    if (j - left <= right - i) {
      if (left < j) QuickSort(list.subspan(left, j - left + 1), compare);
      left = i;
    } else {
      if (i < right) QuickSort(list.subspan(i, right - i + 1), compare);
      right = j;
    }
  }
}

/// May throw an `InvalidOperationException` if `compare` contradicts itself.
template <class T>
void Sort(std::vector<T>& list, auto&& compare) {
  QuickSort(std::span<T>(list), compare);
}

}  // namespace Portway::SharedUtils
