/*
 * Publishes an operation as a property: reading gives a function that finds the operation in its
 * first argument and forwards the rest, while writing supplies or clears the body.
 */
#include "services/operation.h"

namespace quest {

void addOperation(Class& type, std::string_view name, std::function<void*(Object& service)> find,
                  const OperationAccess& access) {
    Property property;
    property.read = [find, access](Object&) -> Value {
        return make<Function>([find, access](Args arguments) {
            // The service comes from the call, not from the object that was read, so one of the
            // wrong type is reported here.
            Object* service = arguments[0].object();
            void* operation = service ? find(*service) : nullptr;
            if (!operation) wrongType("service", arguments[0]);
            return access.call(operation, arguments.from(1));
        });
    };
    property.write = [find, access](Object& service, const Value& method) {
        // Nothing is let through, since supply() takes it as removing the body.
        if (!method.isNothing() && !method.function()) wrongType("function", method);
        access.supply(find(service), method, &service);
    };
    type.addProperty(name, std::move(property));
}

}
