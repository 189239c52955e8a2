/*
 * Uses pthread keys directly as slot numbers. They have no destructor, so when a thread ends,
 * whatever its stored pointers refer to stays allocated.
 */
#include "thread/LocalStorage.h"

#include <pthread.h>

namespace thread {

unsigned LocalStorage::allocSlot() {
    pthread_key_t key;
    return pthread_key_create(&key, nullptr) == 0 ? key : INVALID_SLOT_INDEX;
}

void LocalStorage::freeSlot(unsigned slot) {
    pthread_key_delete(slot);
}

void* LocalStorage::getValue(unsigned slot) {
    return pthread_getspecific(slot);
}

void LocalStorage::setValue(unsigned slot, void* value) {
    pthread_setspecific(slot, value);
}

} // namespace thread
