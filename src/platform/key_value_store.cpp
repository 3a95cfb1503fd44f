/*
 * Reads the whole table once, at construction, and writes it back whole on flush; until then
 * changes live only in memory.
 */
#include "platform/key_value_store.h"

#include "platform/files.h"
#include "value/literal.h"
#include "value/writer.h"

namespace quest {

KeyValueStore::KeyValueStore() : file_(theFiles().writablePath() + "store.data") {
    const auto stored = readFile(file_);
    // Without a file to read, the store keeps the empty table it began with.
    if (!stored) return;
    if (const Ref<Table> entries = tryReadLiteral(*stored).table())
        entries_ = entries;
    else
        Files::rename(file_, file_ + ".damaged"); // for whoever wants to rescue it; never written over
}

bool KeyValueStore::flush() const {
    return writeFile(file_, toLiteral(entries_));
}

}
