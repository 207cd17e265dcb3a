#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "content/schema/sheet_id.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "fuzz.h"

/// Whatever a patch holds, it is refused or every cell of it can be read as anything.
void Pellix::Fuzz(ByteView input) {
  Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
  const Schema schema = Vantor::GetGameSchema();
  ContentDatabase content(schema);
  if (!content.ApplyPatch(Bytes(input.begin(), input.end()))) return;
  for (const Vantor::SheetId sheet : EnumTable<Vantor::SheetId>::GetValues()) {
    const size_t columns = schema[static_cast<size_t>(sheet)].Columns.size();
    for (const Row& row : content.GetRows(sheet)) {
      for (int32_t position = 0; position < static_cast<int32_t>(columns); position++) {
        const Column column = {sheet, position};
        row.GetString(column);
        row.GetBool(column);
        row.GetInt(column);
        row.GetUint(column);
        row.GetFloat(column);
        row.GetStringArray(column);
        row.GetIntArray(column);
        row.GetFloatArray(column);
      }
    }
  }
}
