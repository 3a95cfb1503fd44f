#include "platform/system/key_value_store.h"

#include "core/log.h"
#include "platform/system/files.h"
#include "value/literal.h"
#include "value/writer.h"

namespace quest {

KeyValueStore::KeyValueStore() : file_(theFiles().writablePath() + "store.data") {
    const auto stored = readFile(file_);
    if (const Ref<Table> entries = stored ? tryReadLiteral(*stored).table() : nullptr) {
        entries_ = entries;
        return;
    }
    // One that is there but can't be read is kept for whoever wants to rescue it, never written over.
    const std::string aside = file_ + ".damaged";
    if (Files::rename(file_, aside))
        game_print("the stored settings can't be read and are set aside as " + aside);
}

bool KeyValueStore::flush() const {
    const bool written = writeFile(file_, toLiteral(entries_));
    if (!written) game_print("the settings can't be written to " + file_);
    return written;
}

}
