#pragma once

#include <cstdint>
#include <initializer_list>
#include <limits>
#include <span>
#include <vector>

#include "content/schema.h"

namespace Pellix {
class ContentDatabase;
}

namespace Vantor::TarvoShared {

/// A time span without any date of certain columns. Results that depend only on these dates stay
/// valid within the span.
struct Lull {
  bool Holds(int64_t time) const;

  const Pellix::ContentDatabase* Content = nullptr;
  uint64_t Revision = 0;
  // The dates before and after the span. They are not part of it: rules differ in whether a date
  // itself counts.
  int64_t Before = 0;
  int64_t After = 0;
};
/// `dates`: the columns whose dates matter.
Lull FindLull(std::span<const Pellix::Column> dates, int64_t time);

/// Caches a result that depends only on dates in the content, such as the current event, until the
/// next date. Must be `static thread_local`, since the backend's contexts only live for a command.
template <class Answer>
class DatedAnswer {
 public:
  /// `dates`: the columns whose dates `find` compares with the time.
  explicit DatedAnswer(std::initializer_list<Pellix::Column> dates) : dates_(dates) {}

  /// `find()` computes the result for `time`. The reference is valid until the next call.
  const Answer& Get(int64_t time, auto&& find) {
    if (!lull_.Holds(time)) {
      answer_ = find();
      lull_ = FindLull(dates_, time);
    }
    return answer_;
  }

 private:
  const std::vector<Pellix::Column> dates_;
  Lull lull_;
  Answer answer_ = {};
};

}  // namespace Vantor::TarvoShared
