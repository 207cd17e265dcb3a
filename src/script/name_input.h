#pragma once

#include <type_traits>

#include "content/schema.h"
#include "script/port.h"

namespace Pellix {

/// An input for a text that names something, so that the content builder can check constants as it
/// checks cells. `what`: the sheet whose rows it names, or the address of a `ColumnType`:
///
///     NameInput<SheetId::Buffs> buff_{this, "Buff Uid"};
///     NameInput<&kOneOf<EventId>> event_{this, "EventId"};
///     NameInput<SheetId::Buffs, ListValue<TextValue>> buffs_{this, "Buff Uids"};
template <auto what, class T = TextValue>
class NameInput final : public ValueInput<T> {
 public:
  using ValueInput<T>::ValueInput;

  const ColumnType* GetMeaning() const override {
    if constexpr (std::is_pointer_v<decltype(what)>) {
      return what;
    } else {
      static constexpr ColumnType kRow = ColumnTypes::RowOf(what);
      return &kRow;
    }
  }
};

/// Like `NameInput`, for a parameter of a node's function.
template <auto what, class T = TextValue>
struct NameOf : T {
  NameOf(T text) : T(std::move(text)) {}
};

template <class E>
inline constexpr ColumnType kOneOf = ColumnTypes::OneOf<E>();

}  // namespace Pellix
