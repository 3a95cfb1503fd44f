#include "core/data.h"

#include "core/build_globals.h"
#include "core/log.h"
#include "core/modules.h"
#include "core/translation.h"
#include "value/error.h"
#include "value/literal.h"

#include <algorithm>
#include <cctype>
#include <memory>

namespace quest {

namespace {

ReadOptions dataOptions(const std::string& path) {
    ReadOptions options;
    options.file = path + ".data";
    options.comments = true;
    options.translate = translate;
    return options;
}

/// "config/item_data10" fills ItemData10.
std::string namespaceOf(std::string_view path) {
    std::string name;
    bool starts = true;
    for (const char letter : path.substr(path.rfind('/') + 1)) {
        if (letter != '_') name += starts ? static_cast<char>(std::toupper(letter)) : letter;
        starts = letter == '_';
    }
    return name;
}

/// The rows of a row-string table as they stand in their file. Each is parsed at its first lookup.
class RowTexts : public Object {
public:
    RowTexts(std::string path, std::shared_ptr<const std::string> source, std::vector<Value> fields)
        : path_(std::move(path)), source_(std::move(source)), fields_(std::move(fields)) {}

    void add(const Value& key, std::string_view text) { rows_->set(key, text.data() - source_->data()); }
    Value parse(const Value& key) const;

    Value get(const Value& key) const override { return textOf(rows_->get(key)); }
    void set(const Value& key, Value text) override {
        if (!text.isNothing() && !text.isText()) error("a row text is a text");
        rows_->set(key, std::move(text));
    }
    void each(const std::function<void(const Value& key, const Value& value)>& visit) const override {
        for (auto [key, row] : *rows_) visit(key, textOf(row));
    }

private:
    std::string_view inSource(const Value& row) const {
        const size_t start = static_cast<size_t>(row.number());
        return std::string_view(*source_).substr(start, source_->find('\n', start) - start);
    }
    Value textOf(const Value& row) const { return row.isNumber() ? Value(inSource(row)) : row; }

    std::string path_;
    std::shared_ptr<const std::string> source_;
    std::vector<Value> fields_;
    mutable SharedKeys shared_keys_;
    Ref<Table> rows_ = make<Table>(); // where each row starts, or the text that was put in its place
};

Value RowTexts::parse(const Value& key) const {
    const Value& row = rows_->get(key);
    if (row.isNothing()) return {};
    const std::string_view text = row.isNumber() ? inSource(row) : row.text();

    ReadOptions options = dataOptions(path_);
    const auto read = [&]() -> Value {
        LiteralReader reader(text, options);
        if (reader.atEnd()) return {};
        const Value items = reader.value();
        if (!reader.atEnd()) reader.fail("nothing may follow the row");
        if (!items.table()) reader.fail("a row is a list in braces");
        std::vector<Value> names, values;
        for (size_t position = 0; position < fields_.size(); ++position) {
            const Value& item = items.table()->get(position + 1);
            if (item.isNothing()) continue;
            names.push_back(fields_[position]);
            values.push_back(item);
        }
        return shared_keys_.table(names, values);
    };
    try {
        return read();
    } catch (const Error&) {
        if (!row.isNumber()) throw;
        const std::string_view before =
            std::string_view(*source_).substr(0, static_cast<size_t>(row.number()));
        options.line = 1 + static_cast<size_t>(std::ranges::count(before, '\n'));
        options.column = before.size() - before.rfind('\n');
        return read(); // raises the same error, with its place
    }
}

/// Whether the first line names what the file fills, rather than begin its data.
bool readHeader(LiteralReader& reader, DataFile& file) {
    if (reader.atEnd()) return false;
    const std::string_view word = reader.name();
    if (word == "value" && reader.atLineEnd()) {
        file.space.clear();
        return true;
    }
    if (word != "namespace") return false;
    file.replaces = reader.take('=');
    const std::string_view space = reader.name();
    if (!space.empty()) file.space = space;
    return !space.empty();
}

/// A file is lines of these forms:
///     data_x = 5                 data_x[1]["a"] = {...}
///     data_x_fun                 the table data_x has a row accessor
///     data_x(id, name)           data_x is a row-string table with these fields; its rows follow as
///     data_x_table[1] = {...}
class DataReader {
public:
    DataReader(const std::string& path, std::string text)
        : path_(path), source_(std::make_shared<const std::string>(std::move(text))),
          reader_(*source_, dataOptions(path)) {}

    DataFile read();

private:
    void endLine();
    void statement();
    void accessor(std::string_view name);
    void rowStrings(std::string_view name);
    void assign(Ref<Table> table, Value key);
    void addRow(RowTexts& rows);
    Value key();

    std::string path_;
    std::shared_ptr<const std::string> source_;
    LiteralReader reader_;
    DataFile file_;
    Value last_name_;
};

DataFile DataReader::read() {
    file_ = {.space = namespaceOf(path_), .table = make<Table>()};
    const LiteralReader start = reader_;
    if (readHeader(reader_, file_))
        endLine();
    else
        reader_ = start;
    while (!reader_.atEnd()) {
        statement();
        endLine();
    }
    return std::move(file_);
}

void DataReader::endLine() {
    if (!reader_.atLineEnd()) reader_.fail("nothing may follow on the line");
}

void DataReader::statement() {
    if (reader_.take('[')) return assign(file_.table, key());
    const std::string_view name = reader_.name();
    if (name.empty()) reader_.fail("the name of a table expected");
    if (reader_.atLineEnd()) return accessor(name);
    if (reader_.take('(')) return rowStrings(name);
    if (last_name_.text() != name) last_name_ = name; // most lines name the same table as the one before
    assign(file_.table, last_name_);
}

Value DataReader::key() {
    const Value key = reader_.value();
    reader_.expect(']');
    return key;
}

void DataReader::assign(Ref<Table> table, Value key) {
    while (reader_.take('[')) {
        const Value& inner = table->get(key);
        if (RowTexts* rows = inner.object<RowTexts>()) return addRow(*rows);
        if (inner.isNothing()) table->set(key, make<Table>());
        table = table->get(key).table();
        if (!table) reader_.fail("what stands before the bracket is no table");
        key = this->key();
    }
    reader_.expect('=');
    table->set(key, reader_.value());
}

void DataReader::addRow(RowTexts& rows) {
    const Value key = this->key();
    reader_.expect('=');
    reader_.atLineEnd(); // passes over the blanks
    rows.add(key, reader_.restOfLine());
}

void DataReader::accessor(std::string_view name) {
    if (!name.ends_with("_fun")) reader_.fail("'=' expected");
    const std::string_view table = name.substr(0, name.size() - 4);
    if (!file_.table->get(table).table()) file_.table->set(table, make<Table>());
    file_.table->set(name, rowAccessor(file_.space, table));
}

void DataReader::rowStrings(std::string_view name) {
    std::vector<Value> fields;
    do {
        fields.push_back(reader_.name());
        if (fields.back().text().empty()) reader_.fail("the name of a field expected");
    } while (reader_.take(','));
    reader_.expect(')');

    const auto rows = make<RowTexts>(path_, source_, std::move(fields));
    const auto cache = make<Table>();
    const std::string table(name);
    file_.table->set(name, make<Function>([rows, cache](Args arguments) -> Value {
                         const Value& key = arguments[0];
                         if (const Value& known = cache->get(key); !known.isNothing()) return known;
                         const Value record = rows->parse(key);
                         if (!record.isNothing()) cache->set(key, record);
                         return record;
                     }));
    file_.table->set(table + "_cache", cache);
    file_.table->set(table + "_table", rows);
}

}

Ref<Function> rowAccessor(std::string_view space, std::string_view table) {
    return make<Function>([space = std::string(space), table = std::string(table)](Args arguments) -> Value {
        const Table* tables = config(space);
        const Value row = tables ? tables->get(std::string_view(table))[arguments[0]] : Value();
        if (row.isNothing() && build().DATA_DEBUG)
            game_print("(Config." + space + "." + table + "[" + toText(arguments[0]) + "])not found");
        return row;
    });
}

DataFile readData(const std::string& path, std::string text) {
    return DataReader(path, std::move(text)).read();
}

DataFile readDataHeader(const std::string& path, std::string_view text) {
    DataFile file{.space = namespaceOf(path)};
    LiteralReader reader(text, dataOptions(path));
    readHeader(reader, file);
    return file;
}

}
