#include "platform/system/key_value_store.h"

#include "platform/system/files.h"
#include "value/literal.h"
#include "value/writer.h"

namespace quest {

KeyValueStore::KeyValueStore() : file_(theFiles().writablePath() + "store.data") {
    const auto stored = readFile(file_);
    if (const Ref<Table> entries = stored ? tryReadLiteral(*stored).table() : nullptr)
        entries_ = entries;
    else // one that is there but can't be read is kept for whoever wants to rescue it, never written over
        Files::rename(file_, file_ + ".damaged");
}

bool KeyValueStore::flush() const {
    return writeFile(file_, toLiteral(entries_));
}

}
