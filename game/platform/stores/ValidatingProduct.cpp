#include "game/platform/stores/ValidatingProduct.h"

#include "engine/object/Secrets.h"

RECORD_WITHOUT(ValidatingProduct, transactionId, receipt);

static const char* Masked(bool there) { return there ? "***" : ""; }

// Every channel's record contains its receipt somewhere, so none of it is shown.
std::string ValidatingProduct::ToString() const {
    HOOK_RETURN(this);
    return Format(
        "productId: {0} CurrencyCode; {1} DisplayName: {2} ProductType: {3} transactionId: {4} receipt: {5} Extra: {6}",
        productId, CurrencyCode, DisplayName, ProductType, Masked(!transactionId.empty()), Masked(!receipt.empty()),
        Masked(bool(Extra)));
}
