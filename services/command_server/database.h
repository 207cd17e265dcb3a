#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

#include "platform/system/exception.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Vantor {

class DatabaseError : public Pellix::Exception {
 public:
  using Exception::Exception;
};

/// An SQLite database. Committed changes are kept if the process is killed. All errors throw
/// `DatabaseError`. Not thread-safe.
class Database {
 public:
  /// An SQL statement with "?" as placeholders for values. It can only be created from a literal,
  /// which prevents SQL injection. Every INSERT must list the names of the columns, so that it
  /// still works when columns are added to the table.
  struct Sql {
    consteval Sql(const char* text) : Text(text) {
      constexpr std::string_view kInto = "INTO ";
      const std::string_view all = text;
      for (size_t i = all.find(kInto); i != all.npos; i = all.find(kInto, i + 1)) {
        const size_t columns = all.find(' ', i + kInto.size());
        if (columns == all.npos || all[columns + 1] != '(') throw "It does not name its columns";
      }
    }
    const char* Text;
  };
  using Values = std::initializer_list<std::variant<int64_t, std::string_view>>;

  /// A row of a result. NULL is returned as 0 or an empty text. Must not outlive the database.
  class Row {
   public:
    int64_t GetInt(std::string_view column) const { return Find(column).Number; }
    const std::string& GetText(std::string_view column) const { return Find(column).Text; }
    /// Like `GetText`, but moves the text out of the row.
    std::string TakeText(std::string_view column) {
      return std::move(cells_[FindIndex(column)].Text);
    }

   private:
    friend class Database;
    struct Cell {
      int64_t Number = 0;
      std::string Text;
    };

    const Cell& Find(std::string_view column) const { return cells_[FindIndex(column)]; }
    size_t FindIndex(std::string_view column) const;

    const std::vector<std::string>* columns_ = nullptr;
    std::vector<Cell> cells_;
  };

  /// A transaction. Rolls back in the destructor unless it was committed.
  class Transaction {
   public:
    explicit Transaction(Database& database);
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    ~Transaction();
    void Commit() { database_.Run("COMMIT"); }

   private:
    Database& database_;
  };

  /// `schema`: statements that the constructor runs, such as those that create missing tables.
  Database(const std::string& path, Sql schema);

  std::vector<Row> Run(Sql sql, Values values = {});
  /// The first column of the first row; 0 if the result is empty.
  int64_t GetInt(Sql sql, Values values = {});

 private:
  struct Closer {
    void operator()(sqlite3* connection) const;
    void operator()(sqlite3_stmt* statement) const;
  };

  struct Statement {
    std::unique_ptr<sqlite3_stmt, Closer> Prepared;
    /// The names of the result's columns.
    std::vector<std::string> Columns;
  };

  void Check(int result) const;
  const Statement& Prepare(Sql sql);

  const std::string path_;
  std::unique_ptr<sqlite3, Closer> connection_;
  std::unordered_map<const char*, Statement> statements_;
};

}  // namespace Vantor
