/*
 * Loads the whole table once at construction and writes it back only in flush, so changes made
 * after the last flush exist only in memory.
 */
#include "platform/system/key_value_store.h"

#include "core/log.h"
#include "platform/system/files.h"
#include "value/literal.h"
#include "value/writer.h"

namespace quest {

KeyValueStore::KeyValueStore() : file_(theFiles().writablePath() + "store.data") {
    const auto stored = readFile(file_);
    // A missing file, or one that holds no table, leaves the empty table in place.
    if (const Ref<Table> entries = stored ? tryReadLiteral(*stored).table() : nullptr)
        entries_ = entries;
    else
        setAsideDamaged(file_, "the stored settings");
}

bool KeyValueStore::flush() const {
    const bool written = writeFile(file_, toLiteral(entries_));
    if (!written) game_print("the settings can't be written to " + file_);
    return written;
}

}
