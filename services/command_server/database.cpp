#include "services/command_server/database.h"

#include <sqlite3.h>

#include <algorithm>
#include <iterator>
#include <system_error>

#include "platform/text/format.h"

namespace Vantor {

void Database::Closer::operator()(sqlite3* connection) const { sqlite3_close(connection); }
void Database::Closer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Database::Database(const std::string& path, Sql schema) : path_(path) {
  sqlite3* connection = nullptr;
  const int result = sqlite3_open(path.c_str(), &connection);
  connection_.reset(connection);
  Check(result);
  // For speed, most commits don't wait for the disk. A power failure may lose the latest ones, but
  // never corrupts the file. TEMP tables are kept in memory, so they can change even if the disk is
  // full.
  constexpr const char* kSettings =
      "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA wal_autocheckpoint = 4000;"
      "PRAGMA busy_timeout = 2000; PRAGMA temp_store = MEMORY;";
  for (const char* statements : {kSettings, schema.Text}) {
    Check(sqlite3_exec(connection, statements, nullptr, nullptr, nullptr));
  }
}

void Database::Check(int result) const {
  if (result == SQLITE_OK || result == SQLITE_DONE) return;
  std::string reason = sqlite3_errmsg(connection_.get());
  constexpr int kMainCode = 0xFF;
  if ((result & kMainCode) == SQLITE_IOERR || (result & kMainCode) == SQLITE_CANTOPEN) {
    // SQLite's text for these errors doesn't distinguish a full disk from a broken one.
    const int error = sqlite3_system_errno(connection_.get());
    if (error != 0) reason += " (" + std::generic_category().message(error) + ")";
  }
  throw DatabaseError(Pellix::Format("{0} has failed: {1}", path_, reason));
}

size_t Database::Row::FindIndex(std::string_view column) const {
  const auto found = std::ranges::find(*columns_, column);
  if (found == columns_->end()) {
    throw DatabaseError(Pellix::Format("The statement returns no column \"{0}\"", column));
  }
  return found - columns_->begin();
}

const Database::Statement& Database::Prepare(Sql sql) {
  Statement& statement = statements_[sql.Text];
  if (statement.Prepared) return statement;
  sqlite3_stmt* prepared = nullptr;
  Check(sqlite3_prepare_v2(connection_.get(), sql.Text, -1, &prepared, nullptr));
  statement.Prepared.reset(prepared);
  for (int i = 0; i < sqlite3_column_count(prepared); i++) {
    statement.Columns.emplace_back(sqlite3_column_name(prepared, i));
  }
  return statement;
}

std::vector<Database::Row> Database::Run(Sql sql, Values values) {
  const auto& [prepared, columns] = Prepare(sql);
  sqlite3_stmt* statement = prepared.get();
  int place = 1;
  for (const auto& value : values) {
    const auto* text = std::get_if<std::string_view>(&value);
    Check(text ? sqlite3_bind_text64(statement, place, text->empty() ? "" : text->data(),
                                     text->size(), SQLITE_STATIC, SQLITE_UTF8)
               : sqlite3_bind_int64(statement, place, std::get<int64_t>(value)));
    place++;
  }
  std::vector<Row> rows;
  while (sqlite3_step(statement) == SQLITE_ROW) {
    Row& row = rows.emplace_back();
    row.columns_ = &columns;
    for (int i = 0; i < std::ssize(columns); i++) {
      Row::Cell& cell = row.cells_.emplace_back();
      if (sqlite3_column_type(statement, i) == SQLITE_TEXT) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, i));
        cell.Text.assign(text, sqlite3_column_bytes(statement, i));
      } else {
        cell.Number = sqlite3_column_int64(statement, i);
      }
    }
  }
  // If the last call of `sqlite3_step` has failed, `sqlite3_reset` returns its error.
  const int result = sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  Check(result);
  return rows;
}

int64_t Database::GetInt(Sql sql, Values values) {
  const std::vector<Row> rows = Run(sql, values);
  return rows.empty() ? 0 : rows[0].cells_[0].Number;
}

Database::Transaction::Transaction(Database& database) : database_(database) {
  // Takes the write lock immediately. Otherwise the first write could fail if another program is
  // writing.
  database_.Run("BEGIN IMMEDIATE");
}

Database::Transaction::~Transaction() {
  sqlite3* connection = database_.connection_.get();
  if (!sqlite3_get_autocommit(connection)) {
    sqlite3_exec(connection, "ROLLBACK", nullptr, nullptr, nullptr);
  }
}

}  // namespace Vantor
