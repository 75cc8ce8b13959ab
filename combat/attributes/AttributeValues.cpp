/*
 * Sums two attribute sets through the field table, which covers solo attributes and twins.
 */
#include "combat/attributes/AttributeValues.h"

#include "combat/attributes/AttributeField.h"

void AttributeValues::Add(const AttributeValues& other) {
    for (const AttributeField& field : AttributeFields)
        this->*field.Member += other.*field.Member;
}
