#pragma once

namespace quest {

// What is made while the program runs can be nested without end, and the stack cannot.

/// Raises an error once calls have used a good part of the stack. For whatever may come to call itself.
void checkStack();

void freeInTurn(const void* thing, void (*free)(const void*));

/// Deletes the thing at once, unless that happens deep inside the deleting of others, as in a long chain: it
/// then waits until the outermost of them is gone.
template<class T>
void deleteInTurn(const T* thing) {
    freeInTurn(thing, [](const void* due) { delete static_cast<const T*>(due); });
}

}
