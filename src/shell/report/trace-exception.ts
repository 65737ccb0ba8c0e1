/*
 * Sends an exception as the data event `c_client_exception` with the field names that the event
 * uses; a missing stack trace or missing custom data becomes empty text.
 */
import { TOVI } from '../../sdk/core/service'

interface ClientException {
  exceptionType: string
  exceptionCode: string
  exceptionMessage: string
  stackTrace?: string
  customData?: string
}

export const TraceException = {
  logClientException(exception: ClientException): void {
    const { exceptionType, exceptionCode, exceptionMessage, stackTrace = '', customData = '' } = exception
    TOVI.Service.instance().dataEvent('c_client_exception', {
      custom_data: customData,
      exception_code: exceptionCode,
      exception_message: exceptionMessage,
      exception_type: exceptionType,
      stack_trace: stackTrace,
    })
  },
}
