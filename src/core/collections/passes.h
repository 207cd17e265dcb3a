#pragma once

#include "core/collections/mutable_iterator.h"

namespace Pellix::inline Collections {

/// The running passes over a list that may change meanwhile. The owner of the list reports each
/// change here. Passes can nest, and an exception may end them.
class Passes {
 public:
  class Pass {
   public:
    Pass(Passes& passes, int count) : Cursor(count), passes_(passes), outer_(passes.newest_) {
      passes.newest_ = this;
    }
    Pass(const Pass&) = delete;
    Pass& operator=(const Pass&) = delete;
    ~Pass() { passes_.newest_ = outer_; }

    MutableIterator Cursor;

   private:
    friend class Passes;

    Passes& passes_;
    Pass* outer_;
  };

  void OnInsert(int i) {
    for (Pass* pass = newest_; pass; pass = pass->outer_) pass->Cursor.OnInsert(i);
  }
  void OnRemove(int i) {
    for (Pass* pass = newest_; pass; pass = pass->outer_) pass->Cursor.OnRemove(i);
  }
  void OnClear() {
    for (Pass* pass = newest_; pass; pass = pass->outer_) pass->Cursor.Reset();
  }

 private:
  Pass* newest_ = nullptr;
};

}  // namespace Pellix::inline Collections
