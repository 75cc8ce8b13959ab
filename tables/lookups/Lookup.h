#pragma once

#include "framework/mvc/BaseBusinessObject.h"
#include "tables/lookups/KeyedRows.h"
#include "tables/lookups/Row.h"

/// The usual look-up: the rows of one table by their key. The data manager owns it, under its `ModelConst` id, for the
/// rest of the process, so the rows it answers may be kept. No query logs.
template <class Row, auto Key = &Row::ID>
class Lookup : public LumoFramework::BaseBusinessObject {
public:
    /// Throws when two records have one key.
    explicit Lookup(const RecordsOf<Row>& records) : m_DataList(records) {}

    /// Null when there is none.
    const Row* Get(int id) const { return m_DataList.Find(id); }

protected:
    KeyedRows<Row, Key> m_DataList;
};

/// Declares a look-up that has no query but `Get`; the further arguments are those of `Lookup`.
#define TABLE_LOOKUP(lookup, ...)                                                                                      \
    class lookup : public Lookup<__VA_ARGS__> {                                                                        \
    public:                                                                                                            \
        using Lookup::Lookup;                                                                                          \
    }
